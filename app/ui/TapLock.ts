import { getLogger } from '../core/log'
import { pause } from '../core/pause'

const shortest = 500
const longest = 5000

/** Lets one tap through at a time: for half a second at least, and for as long as its action runs, up to 5 s. */
export class TapLock {
  private isOpen = true

  async run(action: () => unknown): Promise<void> {
    if (!this.isOpen) return
    this.isOpen = false
    const running = Promise.resolve(start(action)).catch(() => {})
    await Promise.race([Promise.all([running, pause(shortest)]), pause(longest)])
    this.isOpen = true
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
