import type { Change, Database } from '../../core/database'
import type { ServerKeys } from '../../core/keys'
import { now } from '../../core/moments'
import { Refusal } from '../../core/Refusal'

const requestLife = 10 * 60_000

/** What the app brings to the payment app: it asks for the account of this user, and of nobody else. */
export function bindingRequest(keys: ServerKeys, userId: number): string {
  const request = `purpose=bind-account&user_id=${userId}&expires_at=${Date.now() + requestLife}`
  return `${request}&sign=${keys.hash(request)}`
}

/** Nobody for a request that has expired, or that this server hasn't signed. */
export function userOfBindingRequest(keys: ServerKeys, signed: string): number | null {
  const [request = '', sign] = signed.split('&sign=')
  if (sign !== keys.hash(request)) return null
  const values = new URLSearchParams(request)
  return Number(values.get('expires_at')) >= Date.now() ? Number(values.get('user_id')) : null
}

/** Where somebody's withdrawn cash goes. */
export async function boundAccount(db: Database, userId: number): Promise<string | null> {
  const binding = await db
    .selectFrom('payment_binding')
    .select('account')
    .where('user_id', '=', userId)
    .where('released_at', 'is', null)
    .executeTakeFirst()
  return binding?.account ?? null
}

const bindingsPerMonth = 2

/** In place of an earlier one. The same account again, as after a lost answer, is no further binding. */
export async function bindAccount(change: Change, user_id: number, account: string): Promise<void> {
  if ((await boundAccount(change, user_id)) === account) return
  const bound_at = now()
  const { count } = await change
    .selectFrom('payment_binding')
    .select(({ fn }) => fn.countAll<number>().as('count'))
    .where('user_id', '=', user_id)
    .where('bound_at', '>=', bound_at.slice(0, 7))
    .executeTakeFirstOrThrow()
  if (count >= bindingsPerMonth) throw new Refusal('每个账号1个月内仅能绑定两次支付宝账号')
  await releaseAccount(change, user_id)
  await change.insertInto('payment_binding').values({ user_id, account, bound_at }).execute()
}

export async function releaseAccount(change: Change, userId: number): Promise<void> {
  await change
    .updateTable('payment_binding')
    .set({ released_at: now() })
    .where('user_id', '=', userId)
    .where('released_at', 'is', null)
    .execute()
}

/** An account gets the cash of one person in a month, however many accounts somebody makes here, and closes again. */
export async function requireOnlyPayee(change: Change, user_id: number, account_hash: string): Promise<void> {
  const month = now().slice(0, 7)
  await change.deleteFrom('payee').where('month', '<', month).execute()
  await change
    .insertInto('payee')
    .values({ month, account_hash, user_id })
    .onConflict((conflict) => conflict.doNothing())
    .execute()
  const payee = change.selectFrom('payee').select('user_id').where('month', '=', month)
  const { user_id: first } = await payee.where('account_hash', '=', account_hash).executeTakeFirstOrThrow()
  if (first !== user_id) throw new Refusal('该支付宝账号本月已为其他账号提现，请下个月再试或更换支付宝账号')
}
