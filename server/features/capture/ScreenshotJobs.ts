import { existsSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import type { Services } from '../../core/Api'
import { bookOf } from '../../core/book'
import { HelperProcess } from '../../core/HelperProcess'
import type { ScreenshotJob } from '../../core/schema'
import { keyOf } from '../file/store'
import { currencyOf } from '../match/currencies'
import { billsIn, mergePictures } from './mergePictures'
import { reasonsText } from './payments'
import type { PictureQuestion } from './pictureReader'
import type { ReadBill } from './ReadBill'

/** ms, also on a busy machine. */
const longestReading = 30_000
/** Ten screens in one picture have half as many. */
const mostOnPicture = 300

/** The library that reads pictures is large, so that a server may do without it. */
export function canReadPictures(): boolean {
  try {
    return existsSync(createRequire(import.meta.url).resolve('@gutenye/ocr-node'))
  } catch {
    return false
  }
}

/** Reads the screenshots that wait: of each person one job after another, picture by picture in turn with others. */
export class ScreenshotJobs {
  private readonly reader = new HelperProcess<PictureQuestion, ReadBill[] | null>(
    new URL('./pictureReader.ts', import.meta.url),
    { longest: longestReading },
  )
  private readonly readingFor = new Set<number>()

  constructor(private readonly services: Services) {}

  /** Also what an earlier run of the server has left. */
  async readWaiting(): Promise<void> {
    const jobs = await this.waitingJobs().select('user_id').distinct().execute()
    await Promise.all(jobs.map(({ user_id }) => this.readWaitingOf(user_id)))
  }

  async readWaitingOf(userId: number, network?: string | null): Promise<void> {
    if (this.readingFor.has(userId)) return
    this.readingFor.add(userId)
    const { db, log } = this.services
    const nextJob = () => this.waitingJobs().selectAll().where('user_id', '=', userId).executeTakeFirst()
    try {
      for (let job = await nextJob(); job; job = await nextJob()) {
        const read = await this.read(job, network).catch((error) =>
          log(`screenshots can't be read: ${error}`),
        )
        const outcome = read ? { state: 'success' as const, ...columnsOf(read) } : { state: 'fail' as const }
        // It may have been replaced meanwhile.
        await db.updateTable('screenshot_job').set(outcome).where('id', '=', job.id).execute()
      }
    } finally {
      this.readingFor.delete(userId)
    }
  }

  private waitingJobs() {
    return this.services.db.selectFrom('screenshot_job').where('state', '=', 'pending')
  }

  /** Nothing when a picture can't be read: half a list would pass for a whole one. */
  private async read(
    { user_id, day, pictures }: ScreenshotJob,
    network?: string | null,
  ): Promise<ReadBill[] | null> {
    const { pair } = await bookOf(this.services.db, user_id)
    const currency = currencyOf(pair?.currency_code)
    const read: ReadBill[][] = []
    for (const picture of JSON.parse(pictures) as string[]) {
      const path = join(this.services.filesFolder, keyOf(picture))
      const bills = await this.reader.ask(user_id, { path, day, currency }, { network })
      if (!bills || bills.length > mostOnPicture) return null
      read.push(bills)
    }
    return mergePictures(read)
  }
}

function columnsOf(read: ReadBill[]) {
  // Of a purchase that came back whole, itself is left out.
  const leftOut = read.flatMap(({ what, name, isAllBack }) =>
    what === 'bill' || (what === 'noted' && isAllBack) ? [] : [{ reason: what, name }],
  )
  return {
    bills: JSON.stringify(billsIn(read)),
    left_out: JSON.stringify(reasonsText(leftOut)),
  }
}
