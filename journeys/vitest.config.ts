import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    include: ['journeys/**/*.journey.ts'],
    // As on the phones and the server, or it is another day here for eight hours.
    env: { TZ: 'Asia/Shanghai' },
    testTimeout: 120_000,
    // On a busy machine it takes a while until two phones are matched.
    hookTimeout: 180_000,
    expect: { poll: { timeout: 20_000 } },
    // The files of a process share its browser.
    isolate: false,
    // Each journey has a server and phones of its own, and a phone that waits too long acts otherwise.
    maxWorkers: '75%',
  },
})
