import type { z } from 'zod'
import { dayPattern } from '../../../shared/dates'
import { ButlerPhase } from '../../../shared/records/butler'
import type { Tell } from '../../core/Api'
import { countAttempt } from '../../core/attempts'
import { type Book, bookOf, hasRealPartner } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { Butler, Category } from '../../core/schema'
import type { ButlerSettings } from '../../core/settingsFile/butlerSettings'
import type { billBody } from '../bill/billBody'
import { countEnteredBill } from '../bill/countEnteredBill'
import { billBooked } from '../bill/messages'
import { requireRoomForBills } from '../bill/roomForBills'
import { addBill } from '../bill/store'
import { phaseOf } from '../butler/rules'
import { butlerOf, tellPair } from '../butler/store'
import { categoryByWords } from '../category/categoryByWords'
import { categoriesOf, columnsAmong } from '../category/store'
import { askButler, countUnanswered } from './answers'
import { correctedBill } from './billMeantBy'
import { namesOfPartner } from './namesOfPartner'
import { namedDays } from './reading/days'
import { mostFigures } from './reading/figures'
import { messageOf } from './reading/Message'
import { readSentence, type SpokenBill } from './readSentence'
import { type NewMessage, writeMessage } from './store'

type Position = Pick<z.infer<typeof billBody>, 'lat' | 'lng'>

interface Told extends Pick<NewMessage, 'body' | 'attributes'> {
  /** What the butler understands of it. */
  words: string
  position: Position
  phoneTime: string
}

/** Before it has hatched nobody can talk to it. */
export async function requireHatched(db: Database, userId: number): Promise<{ book: Book; butler: Butler }> {
  const book = await bookOf(db, userId)
  const butler = await butlerOf(db, book)
  if (!butler || phaseOf(butler) !== ButlerPhase.hatched) throw new Refusal('小管家破壳后才能聊天哦~')
  return { book, butler }
}

/** Each may belong to each amount: with hundreds of them reading takes long. */
const mostDays = 60

/** Three meals on each day of a month. "周一到周日" and dozens of amounts would be thousands. */
const mostBills = 100

/** Each is answered after a second. */
const mostUnanswered = 100

const toldAtOnce = new Refusal('一次说得太多啦，请分几次告诉我~')
const toldMuch = new Refusal('今天聊得太多啦，明天再来找我吧~')

/** Bills that somebody mentions are booked with the message. The answer comes in a moment. */
export async function tellButler(
  change: Change,
  tell: Tell,
  userId: number,
  settings: ButlerSettings,
  { body, attributes, words, position, phoneTime }: Told,
): Promise<void> {
  const today = phoneTime.slice(0, dayPattern.length)
  const { text, figures } = messageOf(words, () => true)
  if (figures.length > mostFigures || namedDays(text, today).length > mostDays) throw toldAtOnce
  const { book, butler } = await requireHatched(change, userId)
  if ((await countUnanswered(change, userId)) >= mostUnanswered) throw toldAtOnce
  await countAttempt(change, 'chat', String(userId), toldMuch)
  const id = await writeMessage(change, tell, { pairId: butler.pair_id, senderId: userId, body, attributes })
  const bills: number[] = []
  const names = await namesOfPartner(change, book, butler)
  const read = readSentence(words, today, names, hasRealPartner(book))
  if (read.length > mostBills) throw toldAtOnce
  const isCorrection = read.length === 1 && (await correctedBill(change, book, words, today))
  const spoken = isCorrection ? [] : read
  await requireRoomForBills(
    change,
    book,
    spoken.map(({ day }) => day),
  )
  const said = { words, ...position, phoneTime, categories: await categoriesOf(change, book) }
  for (const bill of spoken)
    bills.push(await bookSpoken(change, book, bill, said, `chat ${id} ${bills.length}`))
  for (const bill of bills) {
    await countEnteredBill(change, tell, book, settings)
    // To both: neither app has done it.
    await tellPair(change, tell, butler.pair_id, billBooked(bill))
  }
  await askButler(change, tell, butler.pair_id, id, bills, today)
}

async function bookSpoken(
  change: Change,
  book: Book,
  { remark, amount, flowType, owner, day }: SpokenBill,
  {
    words,
    lat = null,
    lng = null,
    phoneTime,
    categories,
  }: Position & Pick<Told, 'words' | 'phoneTime'> & { categories: Category[] },
  request_id: string,
): Promise<number> {
  // "奶奶药费56" is called 药费, and belongs to a category 奶奶药费 that somebody has made.
  const said = categories.find(({ name }) => remark && name.includes(remark) && words.includes(name))
  const category = categoryByWords(categories, flowType, [said?.name ?? '', remark])
  // Beside the mascot nobody else pays.
  const partnerId = hasRealPartner(book) && book.partner ? book.partner.id : book.userId
  const named = { flow_type: flowType, amount_type: category?.name ?? '', amount_type_id: category?.id }
  const bill = await addBill(change, {
    ...columnsAmong(categories)(named),
    pair_id: book.pair?.id ?? null,
    author_id: book.userId,
    acted_by: book.userId,
    owner_id: { self: book.userId, partner: partnerId, both: null }[owner],
    flow_type: flowType,
    amount,
    remark: remark.slice(0, 200),
    day,
    flow_time: day + phoneTime.slice(day.length),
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
