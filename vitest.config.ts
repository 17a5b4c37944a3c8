import { defineConfig } from 'vitest/config'

const hour = 60 * 60_000
const zone = 'Asia/Shanghai'
const noonInZone = 4 * hour

export default defineConfig({
  test: {
    include: ['{app,server,shared}/**/*.test.ts'],
    setupFiles: ['app/core/testing.ts'],
    env: { TZ: zone },
    // Today at noon: no test that moves the clock by minutes gets into another day.
    fakeTimers: { now: Math.floor(Date.now() / (24 * hour)) * 24 * hour + noonInZone },
    // A busy machine takes its time to start a server.
    testTimeout: 20_000,
  },
})
