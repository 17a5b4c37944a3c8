import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    include: ['journeys/**/*.journey.ts'],
    testTimeout: 60_000,
    hookTimeout: 60_000,
    // Each journey has a server and phones of its own.
    maxWorkers: 4,
  },
})
