import { launchSourceService } from '../core/launchSource'
import { appRouter } from '../core/router'
import { plainFetch } from '../host/network'
import { overlayService } from '../ui/overlay'
import { showToast } from '../ui/toast'

/** ms; an app that has only just come can't be had any newer. */
const shortestStay = 10_000
/** It stays longer each time: something on this machine may block the file for good. */
const longestStay = 600_000
const stayKey = 'stay_without_lost_files'
/** ms; one tap may ask for several files. */
const longestTap = 1000
/** ms */
const warningHolds = 60_000

const isServerThere = () =>
  plainFetch('/', { method: 'HEAD' }).then(
    ({ status }) => status < 500,
    () => false,
  )

/** Nobody can have typed anything. */
const isAtRest = () => {
  const pages = appRouter().getSnapshot()
  return (
    pages.every(({ state }) => ['/', '/home'].includes(state.path)) &&
    overlayService().getSnapshot().length === 0
  )
}

/**
 * A file of the app didn't come although the server answers: a newer app has taken its place, or the browser remembers
 * an earlier failure for as long as the page stays. Only loading the app anew helps.
 */
export function followLostFiles(): void {
  let warnedAt = -warningHolds
  const stay = Number(sessionStorage.getItem(stayKey) ?? shortestStay)
  void launchSourceService().homeRests.then(() => sessionStorage.removeItem(stayKey))
  const reload = () => {
    sessionStorage.setItem(stayKey, String(Math.min(stay * 2, longestStay)))
    location.reload()
  }
  window.addEventListener('vite:preloadError', async () => {
    if (performance.now() < stay || !(await isServerThere())) return
    const sinceWarning = performance.now() - warnedAt
    const isWarned = sinceWarning > longestTap && sinceWarning < warningHolds
    if (isAtRest() || isWarned) return reload()
    if (sinceWarning >= warningHolds) warnedAt = performance.now()
    showToast('啾朵口袋有新版本，请先保存，再点一次就会重新打开', { replace: true })
  })
}
