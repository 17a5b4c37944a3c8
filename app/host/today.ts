import { copyDateTime, formatDate } from '../../shared/dates'
import type { Source } from '../core/Observable'
import { appLifecycleDetector } from './AppLifecycleDetector'

function untilMidnight(): number {
  const now = new Date()
  const midnight = { hour: 0, minute: 0, second: 0, millisecond: 0 }
  return copyDateTime(now, { day: now.getDate() + 1, ...midnight }).getTime() - now.getTime()
}

/** The phone's day, such as "2026-12-30". It turns at midnight, or once somebody comes back to the app. */
export const today: Source<string> = {
  getSnapshot: () => formatDate(new Date()),

  subscribe(onTurn) {
    let day = today.getSnapshot()
    let isAway = false
    let timer: ReturnType<typeof setTimeout> | undefined
    const look = () => {
      clearTimeout(timer)
      timer = setTimeout(look, untilMidnight())
      if (isAway || day === today.getSnapshot()) return
      day = today.getSnapshot()
      onTurn()
    }
    look()
    const end = appLifecycleDetector().listen((isInBackground) => {
      isAway = isInBackground
      look()
    })
    return () => {
      end()
      clearTimeout(timer)
    }
  },
}
