import { randomUUID } from 'node:crypto'
import { createReadStream, existsSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { extname, join } from 'node:path'
import { Readable } from 'node:stream'
import type { ReadableStream } from 'node:stream/web'
import { parseArgs } from 'node:util'
import { getMimeType } from 'hono/utils/mime'
import { sql } from 'kysely'
import { changeByCommand } from '../core/changeByCommand'
import { type Database, openDatabase } from '../core/database'
import { printable } from '../core/output'
import { settings } from '../core/settings'
import { attachmentsOf, business, type Feedback, replyToFeedback } from '../features/feedback/store'
import { storeObject } from '../features/file/store'

const usage = `npm run feedback                     what people have reported lately
npm run feedback -- 3                one report, with the last log of that person's phone
npm run feedback -- 3 --reply "…"    answers it; also --picture FILE, and --done once it is mended`

/** Enough to see what went wrong. The whole log lies in the data folder. */
const shownLines = 40
const longestLine = 2000

/** Reports, and those of one person among them. The last one of each comes first: nobody buries what others have to say. */
const [mostListed, mostOfPerson] = [200, 10]

type Report = Feedback & { nickname: string }

const addressOf = (path: string) => `http://localhost:${settings.port}${path}`

function describe(report: Report): string {
  const { id, kind, nickname, user_id, category, happened_at, app_version, phone } = report
  return [
    `${id}  ${kind}  ${report.is_done ? 'done' : 'open'}  ${report.created_at}  ${nickname} (${user_id})`,
    [category, happened_at, app_version, phone].filter(Boolean).join(' · '),
    report.description,
    ...attachmentsOf(report).map(({ url, type }) => `${type}  ${addressOf(url)}`),
  ]
    .map(printable)
    .join('\n')
}

async function lastLogOf(db: Database, userId: number): Promise<string> {
  const log = await db
    .selectFrom('phone_report')
    .select('content as path')
    .where('kind', '=', 'log')
    .where('user_id', '=', userId)
    .orderBy('at', 'desc')
    .executeTakeFirst()
  const file = log && join(settings.dataFolder, log.path)
  if (!file || !existsSync(file)) return 'No log has arrived from that phone.'
  const lines = (await readFile(file, 'utf8')).trimEnd().split('\n')
  const last = lines.slice(-shownLines).map((line) => printable(line.slice(0, longestLine)))
  return `${file}\n${last.join('\n')}`
}

/** Lies where the files of that person lie, and goes with them. */
async function storePicture(file: string, { user_id }: Report): Promise<string> {
  const key = `mx_sop/${business}/${user_id}/reply-${randomUUID()}${extname(file)}`
  const content = Readable.toWeb(createReadStream(file)) as ReadableStream
  await storeObject(join(settings.dataFolder, 'files'), key, content)
  return `/files/${key}`
}

const isPicture = (file: string) =>
  existsSync(file) && /^image\/(?!svg)/.test(getMimeType(file.toLowerCase()) ?? '')

/** The makers at work: they read what people have reported, and answer. Gives what is wrong with the command. */
async function work(db: Database): Promise<string | null> {
  const { positionals, values } = parseArgs({
    allowPositionals: true,
    options: { reply: { type: 'string' }, picture: { type: 'string' }, done: { type: 'boolean' } },
  })
  const reports = db
    .selectFrom('feedback')
    .innerJoin('user', 'user.id', 'user_id')
    .selectAll('feedback')
    .select('nickname')
  if (positionals.length === 0) {
    const listed = sql<number>`(select id from
      (select id, row_number() over (partition by user_id order by id desc) as place from feedback)
      where place <= ${mostOfPerson} order by place, id desc limit ${mostListed})`
    const newest = await reports.where('feedback.id', 'in', listed).orderBy('feedback.id').execute()
    const { count } = await db
      .selectFrom('feedback')
      .select(({ fn }) => fn.countAll<number>().as('count'))
      .executeTakeFirstOrThrow()
    console.log(newest.map(describe).join('\n\n') || 'Nobody has reported anything yet.')
    if (count > newest.length) console.log(`\n${count - newest.length} others can be read by their number.`)
    return null
  }
  const report = await reports.where('feedback.id', '=', Number(positionals[0])).executeTakeFirst()
  if (!report) return `There is no report ${positionals[0]}.`
  const { reply, picture, done } = values
  if (picture && !reply) return usage
  if (picture && !isPicture(picture)) return `${picture} is no picture.`
  if (!reply && !done) {
    console.log(`${describe(report)}\n\n${await lastLogOf(db, report.user_id)}`)
    return null
  }
  const address = picture && (await storePicture(picture, report))
  await changeByCommand(db, async (change, tell) => {
    if (reply) await replyToFeedback(change, tell, report, reply, address)
    if (done) await change.updateTable('feedback').set({ is_done: 1 }).where('id', '=', report.id).execute()
  })
  console.log(`${printable(report.nickname)} sees it in 记录${reply ? ', to which a notice leads' : ''}.`)
  return null
}

const db = await openDatabase(settings.dataFolder)
const problem = await work(db).catch((error) => `${error.message}\n\n${usage}`)
await db.destroy()
if (problem) {
  console.error(problem)
  process.exitCode = 1
}
