import { sql } from 'kysely'
import { dayPattern } from '../../../shared/dates'
import { anyOf } from '../../core/anyOf'
import { assetEntryKinds } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { Asset, NewBill } from '../../core/schema'
import { countWith, requireRoomForEntries } from '../bill/roomForBills'

/** What some rows of `bill` have moved. */
const moved = sql`coalesce(sum(iif(flow_type = 'expense', -amount, amount)), 0)`

/**
 * Somebody's accounts, each with what lies in it today. That is worked out anew each time, so that no change of a bill is
 * missed or counted twice. A balance that was typed holds: what was paid before it is in it, also where it is entered or
 * changed later.
 */
export function assetsOf(db: Database, userId: number, today: string) {
  const balance = sql<number>`coalesce(
    (select typed.balance_before + typed.amount + (select ${moved} from bill
        where asset_id = asset.id and day >= typed.day and day <= ${today} and (day > typed.day
          or (coalesce(copy_of, id) > typed.id and substr(flow_time, 11) >= substr(typed.flow_time, 11))))
      from bill as typed where asset_id = asset.id and flow_type = 'record' and day <= ${today}
      order by day desc, id desc limit 1),
    asset.opening_balance + (select ${moved} from bill where asset_id = asset.id and day <= ${today}))`
  return db.selectFrom('asset').selectAll().select(balance.as('balance')).where('user_id', '=', userId)
}

export async function requireAsset(db: Database, userId: number, id: number, today: string) {
  const asset = await assetsOf(db, userId, today).where('id', '=', id).executeTakeFirst()
  if (!asset) throw new Refusal('资产账户不存在!', 404)
  return asset
}

/** How a bill names its account. */
export const namesOf = ({ id, name, icon }: Asset) => ({ asset_id: id, asset_name: name, asset_icon: icon })

/** The account that somebody books on: an own one, or none when it is gone. */
export async function namedAsset(db: Database, userId: number, id: number | null | undefined) {
  const asset = id && (await db.selectFrom('asset').selectAll().where('id', '=', id).executeTakeFirst())
  if (!asset) return { asset_id: null, asset_name: '', asset_icon: '' }
  if (asset.user_id !== userId) throw new Refusal('只能关联自己的资产账户哦~')
  return namesOf(asset)
}

/** On the accounts of one person: 20 a day for 27 years. They are summed up for each look at the accounts. */
const mostPayments = 200_000

export async function hasRoomOnAccounts(db: Database, userId: number, more: number): Promise<boolean> {
  const own = db.selectFrom('asset').select('id').where('user_id', '=', userId)
  const booked = db.selectFrom('bill').select('id').where('asset_id', 'in', own).limit(mostPayments)
  const countNow = async () => {
    const all = db.selectFrom(booked.as('booked')).select(({ fn }) => fn.countAll<number>().as('count'))
    return (await all.executeTakeFirstOrThrow()).count
  }
  return (await countWith(`on accounts of ${userId}`, more, mostPayments, countNow)) <= mostPayments
}

export async function requireRoomOnAccounts(db: Database, userId: number, more: number): Promise<void> {
  if (more > 0 && !(await hasRoomOnAccounts(db, userId, more)))
    throw new Refusal(`资产账户里最多记${mostPayments / 10_000}万笔账单`)
}

/** The account of a bill that is saved. */
export async function accountOfBill(change: Change, userId: number, id: number | null | undefined) {
  const asset = await namedAsset(change, userId, id)
  await requireRoomOnAccounts(change, userId, asset.asset_id ? 1 : 0)
  return asset
}

/** What an adjustment and a transfer have in common. */
export function entryOf(asset: Asset, moment: string) {
  return {
    ...namesOf(asset),
    pair_id: null,
    author_id: asset.user_id,
    acted_by: asset.user_id,
    owner_id: asset.user_id,
    category_id: 0,
    remark: '',
    day: moment.slice(0, dayPattern.length),
    flow_time: moment,
    images: '[]',
    request_id: crypto.randomUUID(),
  }
}

/** What moves somebody's accounts, and is no bill. */
export async function addEntries(change: Change, userId: number, entries: NewBill[]): Promise<number[]> {
  await requireRoomForEntries(
    change,
    userId,
    entries.map(({ day }) => day),
  )
  const added = await change.insertInto('bill').values(entries).returning('id').execute()
  return added.map(({ id }) => id)
}

/** Gives the ids of the entries, which stay together: one for each account, and one for the fee. */
export async function bookTransfer(change: Change, userId: number, entries: NewBill[]): Promise<number[]> {
  const ids = await addEntries(change, userId, entries)
  await change
    .updateTable('bill')
    .set({ transfer_id: ids[0] ?? null })
    .where('id', 'in', ids)
    .execute()
  return ids
}

/** With any of its entries: both balances are as before. */
export async function deleteTransfer(change: Change, userId: number, entryId: number): Promise<void> {
  const transfer = change.selectFrom('bill').select('transfer_id').where('id', '=', entryId)
  const { numDeletedRows } = await change
    .deleteFrom('bill')
    .where('transfer_id', '=', transfer)
    .where('author_id', '=', userId)
    .executeTakeFirst()
  if (numDeletedRows === 0n) throw new Refusal('账单不存在!', 404)
}

/** A balance that was typed later still holds. Gives whether it was an adjustment of this person's. */
export async function deleteAdjustment(change: Change, userId: number, id: number): Promise<boolean> {
  const adjustment = await change
    .deleteFrom('bill')
    .where('id', '=', id)
    .where('author_id', '=', userId)
    .where('flow_type', '=', 'record')
    .returning(['asset_id', 'amount'])
    .executeTakeFirst()
  if (!adjustment) return false
  const { asset_id, amount } = adjustment
  const later = change.selectFrom('bill').where('asset_id', '=', asset_id).where('flow_type', '=', 'record')
  await change
    .updateTable('bill')
    .set(({ eb }) => ({
      amount: eb('amount', '+', amount),
      balance_before: eb('balance_before', '-', amount),
    }))
    .where('id', '=', later.select(({ fn }) => fn.min('id').as('next')).where('id', '>', id))
    .execute()
  return true
}

/** Bills, at once. Each may lie on a page of its own, and a slow disk takes a second for two thousand. */
const takenOff = 250

/**
 * Before their account is deleted some bills leave it: they keep its name and picture as text. What only moved it goes.
 * Gives whether there are more.
 */
export async function takeBillsOff(change: Change, assetId: number): Promise<boolean> {
  const ofAsset = change.selectFrom('bill').select('id').where('asset_id', '=', assetId)
  const ids = (await ofAsset.limit(takenOff).execute()).map(({ id }) => id)
  const isEntry = sql<boolean>`flow_type in (${sql.join(assetEntryKinds)})`
  await change.deleteFrom('bill').where('id', 'in', anyOf(ids)).where(isEntry).execute()
  await change.updateTable('bill').set({ asset_id: null }).where('id', 'in', anyOf(ids)).execute()
  return ids.length === takenOff
}

export async function deleteAsset(change: Change, id: number): Promise<void> {
  const none = { asset_id: null, asset_name: '' }
  await change.updateTable('regular_rule').set(none).where('asset_id', '=', id).execute()
  await change.deleteFrom('asset').where('id', '=', id).execute()
}
