import { setTimeout } from 'node:timers/promises'
import { formatDate, minutePattern } from '../../shared/dates'
import type { Api, Tell } from './Api'
import type { Change, Database } from './database'
import { othersFirst } from './Turns'

type Make = (change: Change, tell: Tell) => Promise<unknown>

/** How what is due reaches the book: in the server, or by a command. */
export interface DueIn {
  db: Database
  change(make: Make): Promise<unknown>
  log(line: string): void
}

/** A time at which something is due, and how it is done. */
export interface Due {
  /** To find out for whom. By the time of each one's turn that may have changed. */
  db: Database
  /** Such as "2027-01-31 07:05". */
  now: string
  /** One thing that is due, such as "rule 9", in a transaction of its own: it stops no other when it fails. */
  one(what: string, make: Make): Promise<void>
}

/** Done again it adds nothing. */
export type DueWork = (due: Due) => Promise<void>

export async function doDue({ db, change, log }: DueIn, name: string, work: DueWork, now: string) {
  const tellFailure = (what: string) => (error: Error) => log(`${what} failed: ${error.stack}`)
  const one = async (what: string, make: Make) => {
    await change(make).catch(tellFailure(`${name}: ${what}`))
    await othersFirst()
  }
  await work({ db, now, one }).catch(tellFailure(name))
}

/**
 * Does what is due, now and every minute: a timer until midnight would stand still while the machine sleeps. What has
 * failed is tried again then.
 */
export async function everyMinute(api: Api, name: string, work: DueWork): Promise<void> {
  const { db, log } = api.services
  const due = { db, log, change: (make: Make) => api.change(make) }
  let isGoingOn = false
  const run = async () => {
    if (isGoingOn) return
    isGoingOn = true
    await doDue(due, name, work, formatDate(new Date(), minutePattern))
    isGoingOn = false
  }
  setInterval(run, 60_000).unref()
  await run()
}

/** ms */
const headStart = 2000

/**
 * The same for all of these, one after the other. The first calls find what is due, unless so much has gathered while no
 * server ran that people would wait: then it goes on beside them.
 */
export async function beginDueWork(
  api: Api,
  works: [name: string, work: DueWork][],
  longest = headStart,
): Promise<void> {
  const doAll = async () => {
    for (const [name, work] of works) await everyMinute(api, name, work)
  }
  await Promise.race([doAll(), setTimeout(longest)])
}
