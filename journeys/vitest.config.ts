import { defineConfig } from 'vitest/config'

/** Shanghai, but in its last hour of the day Tokyo, where the next one has begun: no journey runs into another day. */
const whereThePhonesAre = new Date().getUTCHours() === 15 ? 'Asia/Tokyo' : 'Asia/Shanghai'

export default defineConfig({
  test: {
    include: ['journeys/**/*.journey.ts'],
    // As on the phones and the server, or it is another day here for eight hours.
    env: { TZ: whereThePhonesAre },
    testTimeout: 300_000,
    // On a busy machine it takes a while until two phones are matched.
    hookTimeout: 300_000,
    expect: { poll: { timeout: 20_000 } },
    // The files of a process share its browser.
    isolate: false,
    // Each journey has a server and phones of its own, and a phone that waits too long acts otherwise.
    maxWorkers: '75%',
  },
})
