import { defineConfig } from 'vitest/config'

/** Shanghai, but in its last hour of the day Tokyo, where the next one has begun: no test runs into another day. */
const zone = new Date().getUTCHours() === 15 ? 'Asia/Tokyo' : 'Asia/Shanghai'
process.env.TZ = zone
const noon = new Date().setHours(12, 0, 0, 0)

export default defineConfig({
  test: {
    include: ['{app,server,shared}/**/*.test.ts'],
    setupFiles: ['app/core/testing.ts'],
    env: { TZ: zone },
    // Today at noon: no test that moves the clock by minutes gets into another day.
    fakeTimers: { now: noon },
    // A busy machine takes its time, not only to start a server.
    testTimeout: 120_000,
    hookTimeout: 120_000,
  },
})
