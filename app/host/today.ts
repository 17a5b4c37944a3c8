import { copyDateTime, formatDate } from '../../shared/dates'
import type { Source } from '../core/Observable'
import { appLifecycleDetector } from './AppLifecycleDetector'

/** Seconds. Phones are often a little ahead, and what is loaded then belongs to the new day on the server too. */
const afterMidnight = 3

function untilNextDay(): number {
  const now = new Date()
  const turn = { hour: 0, minute: 0, second: afterMidnight, millisecond: 0 }
  return copyDateTime(now, { day: now.getDate() + 1, ...turn }).getTime() - now.getTime()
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
      timer = setTimeout(look, untilNextDay())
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

/** For what shows today until somebody picks another day: `turn` is told which day it was until now. */
export function followToday(turn: (before: string) => void): () => void {
  let day = today.getSnapshot()
  return today.subscribe(() => {
    const before = day
    day = today.getSnapshot()
    turn(before)
  })
}
