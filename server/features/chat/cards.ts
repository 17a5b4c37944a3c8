import type { JsonObject } from '../../../shared/json'
import type { CustomMessageType } from '../../../shared/records/chat'
import { bookOf } from '../../core/book'
import type { Database } from '../../core/database'
import type { ChatCard } from '../../core/schema'
import { shownBills } from '../bill/shownBill'
import { shownPlans } from '../plan/shownPlan'

/** A message of one of the app's own kinds, as it is kept. */
export interface StoredCard {
  kind: CustomMessageType['value']
  /** Stands above the card. */
  content?: string
  /** But for the bills and plans, which are looked up each time. */
  data?: JsonObject
  /** An app may have sent it in the name of the butler. */
  isKeeper: boolean
}

/** What the cards of these messages show now: a card follows its bills and plans wherever they change. */
export async function subjectsOf(
  db: Database,
  userId: number,
  messageIds: number[],
  origin: string,
): Promise<Map<number, JsonObject>> {
  const cards = await db
    .selectFrom('chat_card')
    .selectAll()
    .where('message_id', 'in', messageIds)
    .orderBy('position')
    .execute()
  const idsOf = (kind: ChatCard['kind']) =>
    cards.filter((card) => card.kind === kind).map(({ subject_id }) => subject_id)
  const bills = await db.selectFrom('bill').selectAll().where('id', 'in', idsOf('bill')).execute()
  const plans = await db.selectFrom('plan').selectAll().where('id', 'in', idsOf('plan')).execute()
  const flows = new Map((await shownBills(db, bills, origin)).map((bill) => [bill.id, bill]))
  const book = await bookOf(db, userId)
  const shown = new Map((await shownPlans(db, book, plans, origin)).map((plan) => [plan.id, plan]))

  const subjects = new Map<number, { flows?: object[]; plan?: object }>()
  for (const { message_id, kind, subject_id, last_seen } of cards) {
    const subject = subjects.get(message_id) ?? {}
    subjects.set(message_id, subject)
    if (kind === 'plan') subject.plan = shown.get(subject_id)
    else
      subject.flows = [
        ...(subject.flows ?? []),
        flows.get(subject_id) ?? { ...JSON.parse(last_seen ?? '{}'), msg_status: 1 },
      ]
  }
  return subjects as Map<number, JsonObject>
}

/** The parameters of the message that phones get. */
export function cardParams(
  { kind, content = '', data = {}, isKeeper }: StoredCard,
  subject: JsonObject = {},
) {
  return {
    msg_type: kind,
    isKeeper: String(isKeeper),
    ...(content && { content }),
    data: JSON.stringify({ ...data, ...subject }),
  }
}
