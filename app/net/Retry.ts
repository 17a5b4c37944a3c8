import { connectivityService } from '../host/ConnectivityService'
import type { ApiResponse } from './ApiResponse'

const shortestPause = 2000
const longestPause = 30_000

/**
 * A load that the server didn't answer is made again until it has come: each time a little later, and at once when the
 * phone has its connection back. A refusal is final.
 *
 *   const retry = single(() => new Retry(loadNotices))
 *   retry().heed(await apiGet('/api/notifications'))
 */
export class Retry {
  private pause = shortestPause
  stop = () => {}

  constructor(private readonly load: () => unknown) {}

  /** How the load went, or several calls that make up one. */
  heed(...replies: ApiResponse<unknown>[]): void {
    this.stop()
    if (replies.every(({ isAnswered, isKept }) => isAnswered && !isKept)) {
      this.pause = shortestPause
      return
    }
    const { isOnline } = connectivityService()
    // Each call without a connection would say that there is none.
    const again = () => isOnline.value && this.load()
    const timer = setTimeout(again, this.pause)
    const end = isOnline.subscribe(again)
    this.stop = () => {
      clearTimeout(timer)
      end()
    }
    this.pause = Math.min(this.pause * 2, longestPause)
  }
}
