import { addDays, formatDate } from '../../shared/dates'
import { mondayOf } from '../../shared/periods'
import { bookOf } from '../core/book'
import type { Change } from '../core/database'
import type { Bill, User } from '../core/schema'
import type { ButlerSettings } from '../core/settingsFile/butlerSettings'
import { butlerOf, saveNickname, updateButler } from '../features/butler/store'
import { isFirst } from '../features/chat/occasions'
import { sampleCard } from '../features/chat/sampleCards'
import { lastNumber, markRead, type NewMessage, writeMessage } from '../features/chat/store'
import { summaryOf } from '../features/chat/summary'
import { giveButler } from './sampleButler'

const days = 30
const noTell = async () => {}
const minute = 60_000

/** What the two say to each other and to the bear, a pair of lines for each day. */
const talk: [anna: string, ben: string][] = [
  ['晚上吃什么？', '火锅！'],
  ['这周别点外卖啦', '好，我来做饭'],
  ['团团你好可爱', '比我可爱吗'],
  ['周末去看电影吧', '票我来买'],
  ['快递到了吗', '到了，在门口'],
  ['今天好累', '早点休息，我去买菜'],
]
/** Between the bills, now and then. */
const cards = ['notice', 'plan', 'audio', 'save', 'link', 'ocr', 'deposit'] as const

/** A hatched bear with a name, and a month of its chat with the two: some 300 messages of all kinds. */
export async function fillSampleChat(
  change: Change,
  [anna, ben]: [User, User],
  settings: ButlerSettings,
): Promise<void> {
  await giveButler(change, noTell, anna.id, 'bear 60 60', settings)
  const book = await bookOf(change, anna.id)
  const butler = await butlerOf(change, book)
  if (!butler) return
  await updateButler(change, butler, { name: '团团' })
  await saveNickname(change, butler, anna.id, '安安')
  await saveNickname(change, butler, ben.id, '本本')
  await isFirst(change, butler.pair_id, 'greeting')

  let at = 0
  const write = (message: Omit<NewMessage, 'pairId' | 'at'>) => {
    at += minute
    return writeMessage(change, noTell, { ...message, pairId: butler.pair_id, at })
  }
  const say = async (text: string) => write({ senderId: null, body: { text } })
  const show = async (kind: Parameters<typeof sampleCard>[2]) => {
    const { bills, plans, isQuiet: _, ...card } = await sampleCard(change, book, kind)
    await write({ senderId: null, body: { ...card, isKeeper: true }, bills, plans })
  }
  const today = formatDate(new Date())
  for (let number = 0; number < days; number += 1) {
    const day = addDays(today, number - days)
    at = new Date(`${day} 08:00`).getTime()
    if (day === mondayOf(day)) {
      const summary = await summaryOf(change, book, { kind: 'week', isLast: true }, day)
      await write({ senderId: null, body: { kind: 'summary', isKeeper: true, data: { summary } } })
    }
    const bills = change.selectFrom('bill').selectAll().where('pair_id', '=', butler.pair_id)
    const ofDay = await bills.where('day', '=', day).where('flow_type', '=', 'expense').limit(2).execute()
    for (const bill of ofDay) {
      await write({ senderId: bill.owner_id ?? bill.author_id, body: { text: spoken(bill) } })
      await say('记好啦，辛苦啦～')
      await write({ senderId: null, body: { kind: 'flow', isKeeper: true }, bills: [bill.id] })
    }
    at = new Date(`${day} 19:30`).getTime()
    const [annasWords, bensWords] = talk[number % talk.length] ?? ['', '']
    await write({ senderId: anna.id, body: { text: annasWords } })
    await write({ senderId: ben.id, body: { text: bensWords } })
    await say('嗯嗯，我在听呢～')
    await show(cards[number % cards.length] ?? 'notice')
  }
  await readAll(change, butler.pair_id, [anna, ben])
}

/** Both have seen all of it. */
async function readAll(change: Change, pairId: number, people: User[]): Promise<void> {
  const last = await lastNumber(change)
  for (const { id } of people) await markRead(change, noTell, id, pairId, last)
}

const spoken = ({ owner_id, remark, category_name, amount }: Bill) =>
  `${owner_id === null ? '我们' : ''}${remark || category_name} ${amount / 100}`
