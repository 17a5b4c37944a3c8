import { stat } from 'node:fs/promises'
import { join } from 'node:path'
import { z } from 'zod'
import { type FlowOcrResult, screenshotsAreGone } from '../../../shared/records/capture'
import type { Api } from '../../core/Api'
import { longestAddress, shownAddress } from '../../core/addresses'
import { bookOf, requirePair } from '../../core/book'
import type { Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { Category, ScreenshotJob } from '../../core/schema'
import { othersFirst } from '../../core/Turns'
import { billsBody } from '../bill/billBody'
import { saveMany } from '../bill/saveMany'
import { categoriesOf, shownPicture } from '../category/store'
import { showReadBills } from '../chat/butlerNews'
import { isObjectKey, keyOf } from '../file/store'
import { autoQuestions } from './autoQuestions'
import { categoryOnScreen } from './files/categoriesOf'
import { withoutReturned } from './files/refunds'
import { withoutOwn } from './keptByThem'
import { doubtLoneRefunds } from './loneRefunds'
import { markBooked } from './markBooked'
import { isPerson } from './names'
import { isSentByHand, isTransfer } from './owner'
import { reasonsText } from './payments'
import type { ReadBill } from './ReadBill'
import { canReadPictures, ScreenshotJobs } from './ScreenshotJobs'

const largestPicture = 10 * 1024 * 1024
const mostBills = 500

const picturesBody = z.object({
  image_urls: z
    .array(z.string().max(longestAddress), '请先上传截图')
    .min(1, '请先上传截图')
    .max(5, '单次最多识别5张图片'),
})

const wrongJob = '截图不正确'
/** What somebody sees may be older than the screenshots that wait by now. */
const meantJob = z.object({ id: z.coerce.number(wrongJob).int(wrongJob).optional() })
const foundBills = billsBody(mostBills).extend({ job_id: z.number(wrongJob).int(wrongJob).optional() })

/** Screenshots of payments become bills. */
export function captureRoutes(api: Api): void {
  const { db, filesFolder, log } = api.services
  const jobs = new ScreenshotJobs(api.services)
  jobs.readWaiting().catch((error) => log(`screenshots: ${error}`))

  /** Only what lies here is ever read. */
  async function requirePicture(picture: string): Promise<string> {
    const key = keyOf(picture)
    const file = isObjectKey(key) ? await stat(join(filesFolder, key)).catch(() => null) : null
    if (!file?.isFile()) throw new Refusal('截图已失效，请重新上传')
    if (file.size > largestPicture) throw new Refusal('图片大于10MB，请重试')
    return picture
  }

  api.on('POST', '/api/flow_ocr/v2', { body: picturesBody }, async (call) => {
    const { caller, body, stored } = call
    if (!canReadPictures()) throw new Refusal('这台服务器没有安装截图识别')
    const pictures = await Promise.all(body.image_urls.map((address) => requirePicture(stored(address))))
    await api.once(call, async (change) => {
      requirePair(await bookOf(change, caller.id), '识别截图')
      await change.deleteFrom('screenshot_job').where('user_id', '=', caller.id).execute()
      const job = { user_id: caller.id, day: call.phoneTime, pictures: JSON.stringify(pictures) }
      await change.insertInto('screenshot_job').values(job).execute()
    })
    jobs.readWaitingOf(caller.id, call.address).catch((error) => log(`screenshots: ${error}`))
  })

  api.on('GET', '/api/flow_ocr', {}, async ({ caller, origin }): Promise<FlowOcrResult> => {
    const job = await db
      .selectFrom('screenshot_job')
      .selectAll()
      .where('user_id', '=', caller.id)
      .executeTakeFirst()
    if (!job) return { id: 0, image_url: '', image_urls: [], status: 'none', list: [], left_out: [] }
    const book = await bookOf(db, caller.id)
    const recognised = await recognisedBills(job, await categoriesOf(db, book), origin)
    const found = await doubtLoneRefunds(db, book, recognised)
    const { bills, leftOut } = withoutOwn(withoutReturned(await markBooked(db, book, found)))
    const pictures: string[] = JSON.parse(job.pictures)
    const addresses = pictures.map((picture) => shownAddress(picture, origin))
    return {
      id: job.id,
      image_url: addresses[0] ?? '',
      image_urls: addresses,
      status: job.state,
      list: bills.map(({ returned: _, sent: __, isLone: ___, ...bill }) => bill),
      left_out: [...JSON.parse(job.left_out), ...reasonsText(leftOut)],
    }
  })

  api.on('DELETE', '/api/flow_ocr', { query: meantJob }, async ({ caller, query }) => {
    await dropJob(db, caller.id, query.id)
  })

  api.on('GET', '/api/auto/qa/:system', {}, async () => ({ qas: autoQuestions }))

  api.on('POST', '/api/flow_batch', { body: foundBills, bringsMany: true }, async (call) => {
    await api.once<number[]>(call, async (change, tell, made) => {
      const book = await bookOf(change, call.caller.id)
      requirePair(book, '导入账单')
      const { job_id } = call.body
      const isThere = await dropJob(change, call.caller.id, job_id)
      if (job_id !== undefined && !isThere && !made)
        throw new Refusal('这些账单已经处理过了', screenshotsAreGone)
      const bills = await saveMany(call, book, change, tell, made)
      if (!made) await showReadBills(change, tell, book, bills)
      return bills
    })
  })
}

/** True when it was there. Whatever waits is meant where no `id` is given. */
async function dropJob(db: Database, userId: number, id?: number): Promise<boolean> {
  const waiting = db.deleteFrom('screenshot_job').where('user_id', '=', userId)
  const dropped = id === undefined ? waiting : waiting.where('id', '=', id)
  return (await dropped.returning('id').execute()).length > 0
}

/** Five pictures have far more, and the words of each are looked for among all categories. */
const foundAtOnce = 200

async function recognisedBills({ id, bills }: ScreenshotJob, categories: Category[], origin: string) {
  const found = []
  for (const [index, bill] of (JSON.parse(bills) as ReadBill[]).entries()) {
    if (index > 0 && index % foundAtOnce === 0) await othersFirst()
    const { name, category: told = '', lines: shown = '', amount, datetime, doubt, returned = null } = bill
    const flow_type = amount > 0 ? ('income' as const) : ('expense' as const)
    // A bank lists who has sent money there, and shops only where some comes back.
    const isSent = bill.isOfAccount && flow_type === 'income' && told !== '退款'
    // Alipay calls whatever goes to people so: it tells of no present.
    const lines = shown.replace('转账红包', '转账')
    const category = categoryOnScreen(categories, { flow_type, category: told, name, lines })
    found.push({
      id: `${id}-${index}`,
      flow_type,
      name,
      amount,
      datetime,
      doubt: doubt ?? '',
      returned,
      isLone: bill.isLone === true,
      sent: {
        words: lines,
        isOfAccount: bill.isOfAccount,
        isTransfer: isSent || isSentByHand(lines),
        ...(bill.isOfAccount && isTransfer.test(lines) && isPerson(name) && { holder: name }),
      },
      type: category?.name ?? '',
      amount_type_id: category?.id ?? 0,
      amount_type_icon: category ? shownPicture(category, origin) : '',
    })
  }
  return found
}
