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
    if (replies.every(({ isAnswered, isKept }) => isAnswered && !isKept)) {
      // It may answer an older call: what a newer one has failed to bring is still asked for.
      this.pause = shortestPause
      return
    }
    this.stop()
    const { isOnline } = connectivityService()
    const again = () => {
      // Each call without a connection would say that there is none.
      if (!isOnline.value) return
      this.stop()
      this.load()
    }
    const timer = setTimeout(again, this.pause)
    const end = isOnline.subscribe(again)
    this.stop = () => {
      clearTimeout(timer)
      end()
    }
    this.pause = Math.min(this.pause * 2, longestPause)
  }
}
