import { formatDate } from '../../../shared/dates'
import type { CustomMessageType } from '../../../shared/records/chat'
import { type Book, billsOf } from '../../core/book'
import type { Database } from '../../core/database'
import { plansOf } from '../plan/store'
import { firstSteps } from './butlerNews'
import type { SaidCard } from './say'
import { summaryOf } from './summary'

/** What was saved has a card like a bill's. */
type SampleKind = CustomMessageType['value'] | 'deposit'

/** A card of a kind, about what the book holds. */
export async function sampleCard(db: Database, book: Book, kind: SampleKind): Promise<SaidCard> {
  const newest = async (...types: string[]) => {
    const bills = billsOf(db, book).where('flow_type', 'in', types).select('id')
    return (await bills.orderBy('day', 'desc').orderBy('id').limit(3).execute()).map(({ id }) => id)
  }
  const bills = await newest('expense', 'income')
  const plans = (await plansOf(db, book).select('id').orderBy('id').limit(2).execute()).map(({ id }) => id)
  const link = { content: '想看看钱都花在哪里了吗？', tip: '去看看 >', route: '/home?tab=3&flowType=1' }
  const cards: { [Name in SampleKind]: () => Promise<Omit<SaidCard, 'kind'>> | Omit<SaidCard, 'kind'> } = {
    flow: () => ({ bills: bills.slice(0, 1) }),
    deposit: async () => ({ bills: (await newest('store')).slice(0, 1) }),
    ocr: () => ({ bills }),
    plan: () => ({ plans: plans.slice(0, 1) }),
    save: () => ({ plans, content: '今天要存钱哦～', data: { date: formatDate(new Date()) } }),
    summary: async () => ({ data: { summary: await summaryOf(db, book, { kind: 'week', isLast: true }) } }),
    notice: () => ({ content: '想做点什么呢？', data: { notices: firstSteps } }),
    link: () => ({ data: { link } }),
    system_link: () => ({ data: { link } }),
    audio: () => ({ data: { url: '/icons/chat/sample-voice.wav', duration: 2000 } }),
    image: () => ({ content: '/icons/banner/budget.svg' }),
    time_stamp: () => ({}),
    unknown: () => ({}),
  }
  return { kind: kind === 'deposit' ? 'flow' : kind, ...(await cards[kind]()) }
}
