import { formatDate, minutePattern } from '../../shared/dates'
import type { Api, Tell } from './Api'
import type { Change } from './database'

/** What is due by a minute such as "2027-01-31 07:05". Done again it adds nothing. */
export type DueWork = (change: Change, tell: Tell, now: string) => Promise<void>

/**
 * Does what is due, now and every minute: a timer until midnight would stand still while the machine sleeps. What has
 * failed is tried again then.
 */
export async function everyMinute(api: Api, name: string, work: DueWork): Promise<void> {
  const run = () =>
    api
      .change((change, tell) => work(change, tell, formatDate(new Date(), minutePattern)))
      .catch((error) => api.services.log(`${name} failed: ${error.stack}`))
  setInterval(run, 60_000).unref()
  await run()
}
