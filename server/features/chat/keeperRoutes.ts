import { z } from 'zod'
import { formatDate, minutePattern } from '../../../shared/dates'
import { ButlerPhase } from '../../../shared/records/butler'
import type { Api, Tell } from '../../core/Api'
import { type Book, bookOf } from '../../core/book'
import type { Change } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { Butler } from '../../core/schema'
import { billBody } from '../bill/billBody'
import { countEnteredBill } from '../bill/countEnteredBill'
import { billChanged } from '../bill/messages'
import { saveNewBill } from '../bill/store'
import { phaseOf } from '../butler/rules'
import { butlerChanged, butlerOf, tellPair, updateButler } from '../butler/store'
import { categoryByWords } from '../category/categoryByWords'
import { categoriesOf, categoryColumns } from '../category/store'
import { askButler, bubbles } from './answers'
import { readSentence, type SpokenBill } from './readSentence'
import { hasScheduled, takeScheduled } from './scheduled'
import { writeMessage } from './store'

const longestText = 1000
const { lat, lng } = billBody.shape
const written = z.object({
  message: z
    .string('请输入有效内容~')
    .max(longestText, `一次最多发送${longestText}个字哦~`)
    .refine((text) => text.trim() !== '', '请输入有效内容~'),
  lat,
  lng,
})
type Place = Pick<z.infer<typeof written>, 'lat' | 'lng'>

/** Before it has hatched nobody can talk to it. */
async function requireHatched(change: Change, userId: number): Promise<{ book: Book; butler: Butler }> {
  const book = await bookOf(change, userId)
  const butler = await butlerOf(change, book)
  if (!butler || phaseOf(butler) !== ButlerPhase.hatched) throw new Refusal('小管家破壳后才能聊天哦~')
  return { book, butler }
}

/** What people write to their butler. Bills that they mention are booked with the message. */
export function keeperRoutes(api: Api): void {
  const { settingsFile } = api.services

  api.on('POST', '/api/keeper/chat', { body: written }, (call) =>
    api.once(call, async (change, tell) => {
      const { caller, body } = call
      const { book, butler } = await requireHatched(change, caller.id)
      const message = { pairId: butler.pair_id, senderId: caller.id, body: { text: body.message } }
      const id = await writeMessage(change, tell, message)
      const bills: number[] = []
      for (const bill of readSentence(body.message, formatDate(new Date())))
        bills.push(await bookSpoken(change, book, bill, body, `chat ${id} ${bills.length}`))
      for (const bill of bills) {
        await countEnteredBill(change, tell, book, settingsFile.read().butler)
        // To both: neither app has done it.
        await tellPair(change, tell, butler.pair_id, billChanged(bill))
      }
      await askButler(change, tell, butler.pair_id, id, bills)
    }),
  )

  /** The app is in use. Its butler may have something to say, which the app fetches and posts. */
  api.on('POST', '/api/user/online', {}, async ({ caller }) => ({
    has_scheduled: await hasScheduled(api.services.db, await bookOf(api.services.db, caller.id)),
  }))

  api.on('GET', '/api/keeper/scheduled', {}, ({ caller, origin }) =>
    api.change(async (change) => takeScheduled(change, await bookOf(change, caller.id), origin)),
  )

  api.on('GET', '/api/keeper/bubbles', {}, async () => ({ list: bubbles }))

  api.on('PUT', '/api/keeper/character/set/:id{-?[0-9]+}', {}, (call) =>
    api.once(call, async (change, tell) => {
      const { butler } = await requireHatched(change, call.caller.id)
      await chooseCharacter(change, tell, butler, Number(call.param('id')))
    }),
  )

  async function chooseCharacter(change: Change, tell: Tell, butler: Butler, character_id: number) {
    const { personalities } = settingsFile.read().butler
    if (!personalities.some(({ id }) => id === character_id)) throw new Refusal('没有这个人设')
    await updateButler(change, butler, { character_id })
    await tellPair(change, tell, butler.pair_id, butlerChanged)
  }
}

async function bookSpoken(
  change: Change,
  book: Book,
  { remark, amount, flowType, isShared, day }: SpokenBill,
  { lat = null, lng = null }: Place,
  request_id: string,
): Promise<number> {
  const category = categoryByWords(await categoriesOf(change, book), flowType, ['', remark])
  const named = { flow_type: flowType, amount_type: category?.name ?? '', amount_type_id: category?.id }
  const bill = await saveNewBill(change, {
    ...(await categoryColumns(change, book, named)),
    pair_id: book.pair?.id ?? null,
    author_id: book.userId,
    acted_by: book.userId,
    owner_id: isShared ? null : book.userId,
    flow_type: flowType,
    amount,
    remark: remark.slice(0, 200),
    day,
    flow_time: `${day}${formatDate(new Date(), minutePattern).slice(day.length)}`,
    asset_id: null,
    asset_name: '',
    asset_icon: '',
    images: '[]',
    lat,
    lng,
    request_id,
  })
  return bill.id
}
