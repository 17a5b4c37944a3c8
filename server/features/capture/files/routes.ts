import { z } from 'zod'
import { groupBy } from '../../../../shared/groupBy'
import type { Api, Call } from '../../../core/Api'
import { shownAddress } from '../../../core/addresses'
import { type Book, bookOf, requirePair } from '../../../core/book'
import type { Database } from '../../../core/database'
import { HelperProcess } from '../../../core/HelperProcess'
import { Refusal } from '../../../core/Refusal'
import type { Category } from '../../../core/schema'
import { othersFirst } from '../../../core/Turns'
import { namesOf } from '../../asset/store'
import { billsBody, moment } from '../../bill/billBody'
import { billValues } from '../../bill/billValues'
import { checkMany, saveMany } from '../../bill/saveMany'
import { categoryByWords } from '../../category/categoryByWords'
import { categoriesOf, shownPicture } from '../../category/store'
import { currencyOf } from '../../match/currencies'
import { isFromPartner, withoutOwn } from '../keptByThem'
import { markBooked } from '../markBooked'
import { nicknamesIn } from '../nicknamesIn'
import { reasonsText } from '../payments'
import { mostBills } from './billsOfSheets'
import type { FileAnswer, FileQuestion, ReadFile, ReadFileBill } from './fileReader'
import { countRefundsOfBook, withoutReturned } from './refunds'

const megabyte = 1024 * 1024
const largestFile = 2 * megabyte
const tooLarge = '账单文件不能超过2MB'
/** With the choice beside the file, and what stands between them. */
const largestForm = largestFile + 2000
/** Bills have few words, of which an encrypted call makes a third more. */
const largestList = 10 * megabyte

const savedAtOnce = 1000
const shownAtOnce = 2000
const longestName = 200

const importPath = '/api/flows/import/batch'

interface Imported {
  /** Whose book it goes into. */
  pair_id: number
  ids: number[]
  /** The first bill that is still to be saved. */
  rest: number | null
}

const wrongFile = '请选择账单文件'
const form = z.object({
  /** What the file comes from. Its columns tell enough, whatever was chosen. */
  app: z.enum(['wechat', 'alipay', 'shark', 'miaomiao', 'suishouji', 'tumo'], '请选择一下导入来源'),
  file: z.instanceof(File, { error: wrongFile }),
})

const uncheckedBody = z.object({
  list: z
    .array(billValues.pick({ flow_type: true, amount: true }).extend({ datetime: moment }))
    .max(mostBills),
})

/** Bill files of other apps become bills. */
export function billFileRoutes(api: Api): void {
  const { db } = api.services
  const readerFor = (
    of: { largest: number; mostUnpacked: number },
    limits: { longest: number; atOnce?: number; isPatient?: boolean },
  ) => {
    const script = new URL('./fileReader.ts', import.meta.url)
    return { ...of, reader: new HelperProcess<FileQuestion, FileAnswer>(script, { ...limits, memory: 512 }) }
  }
  const readers = [
    // The usual ones, which take a second at most, wait for no large ones, nor for what takes long.
    readerFor({ largest: 0.4 * megabyte, mostUnpacked: 8 * megabyte }, { longest: 3000, atOnce: 2 }),
    readerFor({ largest: largestFile, mostUnpacked: 64 * megabyte }, { longest: 20_000, isPatient: true }),
  ]

  async function readFile(
    file: File,
    book: Book,
    categories: Category[],
    { today, address }: Pick<Call<unknown, unknown>, 'today' | 'address'>,
  ): Promise<ReadFile> {
    if (file.size > largestFile) throw new Refusal(tooLarge, 413)
    const { userId, partner, pair } = book
    const question = {
      file: Buffer.from(await file.arrayBuffer()),
      categories,
      importer: {
        userId,
        partnerId: partner?.id ?? null,
        names: await nicknamesIn(db, book),
        currency: currencyOf(pair?.currency_code),
        today,
        fileName: file.name.slice(0, longestName),
      },
    }
    for (const { largest, mostUnpacked, reader } of readers) {
      if (file.size > largest) continue
      const answer = await reader
        .ask(userId, { ...question, mostUnpacked }, { network: address })
        .catch((error) => {
          if (error instanceof Refusal) throw error
          return 'large' as const
        })
      if (answer === 'large') continue
      if ('problem' in answer) throw new Refusal(answer.problem)
      return answer
    }
    throw new Refusal('文件内容过大，无法读取')
  }

  /** Nothing is saved before the person has looked at the bills. */
  api.on(
    'POST',
    '/api/flows/import',
    { body: form, largestBody: largestForm, tooLarge, isSlow: true },
    async (call) => {
      const book = await bookOf(db, call.caller.id)
      requirePair(book, '导入账单')
      const categories = await categoriesOf(db, book)
      const file = await readFile(call.body.file, book, categories, call)
      const found = await countRefundsOfBook(db, book, file)
      const isOwnFile = found.bills.some(({ ownership }) => ownership)
      // What the partner has imported is theirs, whoever does it again.
      const countPartners = (partners: number) => isOwnFile || partners > found.bills.length / 2
      const marked = await markBooked(db, book, found.bills, { countPartners })
      const { bills, leftOut } = withoutOwn(withoutReturned(marked))
      const reasons = reasonsText([...found.leftOut, ...leftOut])
      const left_out = [...reasons, ...file.otherSheets.map((name) => `工作表“${name}”`)]
      const why = left_out.length > 0 ? `：${left_out.join('、')}` : ''
      if (bills.length === 0) throw new Refusal(`文件里没有可以导入的账单${why}`)
      const ownerOf = await ownersIn(db, book, call.origin)
      await othersFirst()
      // What the partner pays with it tells of no job.
      const other = categoryByWords(categories, 'income', [])
      const told = bills.map((bill) =>
        isFromPartner(bill) && bill.category?.name !== '红包' ? { ...bill, category: other } : bill,
      )
      const days = await daysOfFile(told, ownerOf, call.origin)
      // To write them takes as long once more.
      await othersFirst()
      return { ...days, left_out }
    },
  )

  /**
   * Whoever goes on with a list after a while, or corrects it, may have typed some of its bills into the book. What the
   * list itself has brought there, by a call of the same id whose answer got lost, doesn't count.
   */
  api.on(
    'POST',
    '/api/flows/import/check',
    { body: uncheckedBody, largestBody: largestList },
    async ({ caller, body, request }) => {
      const book = await bookOf(db, caller.id)
      const steps = Math.ceil(mostBills / savedAtOnce)
      const ofFile = await api.madeBefore<Imported>(caller.id, `POST ${importPath}`, request.id, steps)
      const ofPictures = await api.madeBefore<number[]>(caller.id, 'POST /api/flow_batch', request.id)
      const made = new Set([...ofFile.flatMap(({ ids }) => ids), ...ofPictures.flat()])
      const marked = await markBooked(db, book, body.list, { made })
      return { list: marked.map(({ in_book, maybe_in_book }) => ({ in_book, maybe_in_book })) }
    },
  )

  api.on(
    'POST',
    importPath,
    { body: billsBody(mostBills), largestBody: largestList, bringsMany: true },
    async (call) => {
      const { list } = call.body
      // To check them takes as long as to save some.
      await othersFirst()
      await api.onceInSteps<Imported>(call, async (change, tell, last, made) => {
        const book = await bookOf(change, call.caller.id)
        const { id: pair_id } = requirePair(book, '导入账单')
        // What somebody wanted to have beside the mascot comes before no partner.
        if (last && last.pair_id !== pair_id) throw new Refusal('匹配关系有变化，没有全部导入')
        if (!last && !made) await checkMany(change, book, call.body)
        const from = last?.rest ?? 0
        const next = from + savedAtOnce
        const some = { ...call, body: { list: list.slice(from, next) } }
        const ids = await saveMany(some, book, change, tell, made?.ids)
        return { pair_id, ids, rest: next < list.length || made?.rest ? next : null }
      })
    },
  )
}

/** Tells whose a bill is, and its account: an own one is found by its name, the partner's is only a name. */
async function ownersIn(db: Database, { userId }: Book, origin: string) {
  const accounts = await db.selectFrom('asset').selectAll().where('user_id', '=', userId).execute()
  return (ownership: ReadFileBill['ownership']) => {
    if (!ownership) return { amount_user: userId }
    const { owner_id: amount_user, account, isOwnAccount } = ownership
    const own = isOwnAccount && accounts.find(({ name }) => name === account)
    return {
      amount_user,
      ...(own ? namesOf({ ...own, icon: shownAddress(own.icon, origin) }) : { asset_name: account }),
    }
  }
}

/** By day, the newest first. */
async function daysOfFile(
  bills: ReadFileBill[],
  ownerOf: Awaited<ReturnType<typeof ownersIn>>,
  origin: string,
) {
  const sorted = bills.toSorted((one, other) =>
    one.datetime < other.datetime ? 1 : one.datetime > other.datetime ? -1 : 0,
  )
  const shown = (
    { category, ownership, refundOf: _, returned: __, sent: ___, ...bill }: ReadFileBill,
    index: number,
  ) => ({
    ...bill,
    ...ownerOf(ownership),
    id: String(index + 1),
    flow_time: bill.datetime,
    amount_type: category?.name ?? '',
    amount_type_id: category?.id ?? 0,
    amount_type_icon: category ? shownPicture(category, origin) : '',
  })
  const flows: ReturnType<typeof shown>[] = []
  for (const [index, bill] of sorted.entries()) {
    if (index > 0 && index % shownAtOnce === 0) await othersFirst()
    flows.push(shown(bill, index))
  }
  const days = groupBy(flows, ({ datetime }) => datetime.slice(0, 10))
  return {
    ...sumsOf(flows),
    list: Array.from(days, ([date, flows]) => {
      const { income, expense } = sumsOf(flows)
      return { date, income, expense, flows }
    }),
  }
}

function sumsOf(bills: Pick<ReadFileBill, 'flow_type' | 'amount'>[]) {
  const sums = { income: 0, income_count: 0, expense: 0, expense_count: 0 }
  for (const { flow_type, amount } of bills) {
    sums[flow_type] += amount
    sums[`${flow_type}_count`] += 1
  }
  return sums
}
