import { sql } from 'kysely'
import { groupBy } from '../../../shared/groupBy'
import type { BillField } from '../../../shared/records/bill'
import { shownAddress } from '../../core/addresses'
import { anyOf } from '../../core/anyOf'
import type { Database } from '../../core/database'
import { shownMoment } from '../../core/moments'
import type { Bill, User } from '../../core/schema'

/** Bills as the app reads them, each with its comments and reactions. */
export async function shownBills(db: Database, bills: Bill[], origin: string) {
  const { comments, reactions } = await talkOf(
    db,
    bills.map(({ id }) => id),
  )
  const movements = await movementsOf(db, bills)
  const shown = bills.map((bill) => ({
    id: bill.id,
    amount: bill.amount,
    amount_type_id: bill.category_id,
    amount_type: bill.category_name,
    amount_type_icon: shownAddress(bill.category_icon, origin),
    amount_user: bill.owner_id,
    flow_type: bill.flow_type,
    remark: bill.remark,
    datetime: bill.day,
    flow_time: bill.flow_time,
    status: '',
    // Phones know nobody but the two.
    action_uid: bill.entered_by === null ? bill.author_id : null,
    plan_name: bill.plan_name,
    auto: bill.auto === 1,
    regular: bill.regular === 1,
    asset_name: movements.get(bill.transfer_id) ?? bill.asset_name,
    asset_id: bill.asset_id,
    asset_icon: shownAddress(bill.asset_icon, origin),
    from: bill.balance_before,
    to: bill.balance_before === null ? null : bill.balance_before + bill.amount,
    images: (JSON.parse(bill.images) as string[]).map((address) => shownAddress(address, origin)),
    comments: (comments.get(bill.id) ?? []).map(({ id, at, text, author_id }) => ({
      id: String(id),
      datetime: shownMoment(at),
      text,
      user_id: author_id,
    })),
    reactions: (reactions.get(bill.id) ?? []).map(({ id, at, emoji, user_ids }) => ({
      id: String(id),
      datetime: shownMoment(at),
      emoji,
      user_ids: JSON.parse(user_ids) as number[],
    })),
  }))
  return shown satisfies Record<BillField, unknown>[]
}

/** "工资卡 → 现金", by transfer. An account that is gone has no entry. */
async function movementsOf(db: Database, bills: Bill[]): Promise<Map<number | null, string>> {
  const transfers = new Set(bills.flatMap(({ transfer_id }) => transfer_id ?? []))
  if (transfers.size === 0) return new Map()
  const entries = await db
    .selectFrom('bill')
    .select(['transfer_id', 'asset_id', 'asset_name', 'amount'])
    .where('transfer_id', 'in', anyOf(transfers))
    .execute()
  const movements = Array.from(
    groupBy(entries, ({ transfer_id }) => transfer_id),
    ([id, some]) => {
      const to = some.find(({ amount }) => amount > 0)
      // The fee is taken from one of the two as well.
      const from = some.find(({ amount, asset_id }) => amount < 0 && asset_id !== to?.asset_id)
      return [id, [from, to].flatMap((entry) => entry?.asset_name ?? []).join(' → ')] as const
    },
  )
  return new Map(movements)
}

export async function shownBill(db: Database, bill: Bill, origin: string) {
  const [shown] = await shownBills(db, [bill], origin)
  return shown
}

/** How lists name the owner of a bill. */
export function ownerNames(caller: User, partner: User | null): (owner: number | null) => string {
  const names = new Map([caller, partner].map((user) => [user?.id, user?.nickname]))
  return (owner) => (owner === null ? '我们共同' : (names.get(owner) ?? ''))
}

type ShownBill = Awaited<ReturnType<typeof shownBills>>[number]

/** Sorted bills as the app lists them: day by day, each with its sums. */
export function daysOf(bills: ShownBill[]) {
  return [...groupBy(bills, (bill) => bill.datetime)].map(([date, list]) => ({
    date,
    ...figuresOf(list),
    list: list.map(withoutEmpty),
  }))
}

const isEmpty = (value: unknown) =>
  value === null || value === '' || value === false || (Array.isArray(value) && value.length === 0)

/** The app reads a missing key the same, and a full month has half the length. */
function withoutEmpty(bill: ShownBill): Partial<ShownBill> {
  const full: Record<string, unknown> = {}
  for (const [key, value] of Object.entries(bill)) if (!isEmpty(value)) full[key] = value
  return full
}

export function figuresOf(bills: { flow_type: string; amount: number }[]) {
  const sum = (kind: string) =>
    bills.reduce((total, { flow_type, amount }) => (flow_type === kind ? total + amount : total), 0)
  return { income: sum('income'), expense: sum('expense'), store: sum('store') }
}

/** What was said about these bills, the oldest first. */
async function talkOf(db: Database, billIds: number[]) {
  const ids = anyOf(billIds)
  const comments = await db
    .selectFrom('comment')
    .selectAll()
    .where('bill_id', 'in', ids)
    .orderBy('id')
    .execute()
  const reactions = await db
    .selectFrom('reaction')
    .innerJoin('reaction_user', 'reaction_user.reaction_id', 'reaction.id')
    .selectAll('reaction')
    .select(sql<string>`json_group_array(user_id order by reaction_user.rowid)`.as('user_ids'))
    .where('bill_id', 'in', ids)
    .groupBy('reaction.id')
    .orderBy('reaction.id')
    .execute()
  return {
    comments: groupBy(comments, ({ bill_id }) => bill_id),
    reactions: groupBy(reactions, ({ bill_id }) => bill_id),
  }
}
