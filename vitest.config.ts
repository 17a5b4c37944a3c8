import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    include: ['{app,server,shared}/**/*.test.ts'],
    setupFiles: ['app/core/testing.ts'],
    env: { TZ: 'Asia/Shanghai' },
    // A busy machine takes its time to start a server.
    testTimeout: 20_000,
  },
})
