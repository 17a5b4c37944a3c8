import { getLogger } from '../core/log'

const shortest = 500
const longest = 5000

/**
 * Lets one tap through at a time: for half a second at least, and for as long as its action runs, up to 5 s. Times are
 * those of the taps: a busy phone comes late to them, and later still to a timer.
 */
export class TapLock {
  private last = { at: Number.NEGATIVE_INFINITY, isRunning: false }

  async run(action: () => unknown, at = performance.now()): Promise<void> {
    const { last } = this
    if (Math.abs(at - last.at) < (last.isRunning ? longest : shortest)) return
    const tap = { at, isRunning: true }
    this.last = tap
    await Promise.resolve(start(action)).catch(() => {})
    tap.isRunning = false
  }
}

function start(action: () => unknown): unknown {
  try {
    return action()
  } catch (error) {
    getLogger('TapGuard').severe(`a tap failed: ${error}`, error)
    return undefined
  }
}
