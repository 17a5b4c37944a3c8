import type { Services } from './core/Api'
import { attemptsKeptFor, forgetStrangers } from './core/attempts'
import { deleteOlder } from './core/deleteOlder'
import type { DueWork } from './core/everyMinute'
import { forgetOldCodes } from './features/account/store'
import { pushKeptFor } from './features/notice/push'
import { forgetOldReminders } from './features/notice/remindedDays'
import { forgetOldLogs } from './features/operator/logs'
import { forgetOldReports } from './features/operator/store'

/** What is kept for a time goes when that is over: looked for at the start, and once each day; what strangers leave, each minute. */
export function clearOld({ db, live, logsFolder }: Services): DueWork {
  let clearedOn = ''
  const forgetMany = forgetStrangers(db)
  return async ({ now }) => {
    await forgetMany()
    await forgetOldCodes(db)
    const today = now.slice(0, 10)
    if (today === clearedOn) return
    await live.forgetOld()
    await deleteOlder(db, 'push', Date.now() - pushKeptFor)
    await deleteOlder(db, 'attempt', Date.now() - attemptsKeptFor)
    await forgetOldReports(db)
    await forgetOldReminders(db)
    await forgetOldLogs(logsFolder)
    clearedOn = today
  }
}
