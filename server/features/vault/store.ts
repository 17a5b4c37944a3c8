import { type Insertable, sql } from 'kysely'
import { TMMessageBodyType } from '../../../shared/records/message'
import type { Tell } from '../../core/Api'
import { bookOf } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { Vault, VaultPlan, VaultRecordTable } from '../../core/schema'

const balance = sql<number>`(select coalesce(sum(amount), 0) from vault_record where vault_id = vault.id)`

/** With what lies in them. */
export function vaultsOf(db: Database, owners: number[]) {
  return db.selectFrom('vault').selectAll().select(balance.as('balance')).where('user_id', 'in', owners)
}

export async function balanceOf(db: Database, { id }: Vault): Promise<number> {
  const row = await db
    .selectFrom('vault')
    .select(balance.as('balance'))
    .where('id', '=', id)
    .executeTakeFirst()
  return row?.balance ?? 0
}

/** The caller's own: nobody else changes it. */
export async function requireOwnVault(db: Database, userId: number, id: number): Promise<Vault> {
  const vault = await db.selectFrom('vault').selectAll().where('id', '=', id).executeTakeFirst()
  if (!vault) throw new Refusal('这个小金库已经注销了', 404)
  if (vault.user_id !== userId) throw new Refusal('只有主人才能操作这个小金库哦~')
  return vault
}

export function plansOf(db: Database, vaultId: number): Promise<VaultPlan[]> {
  return db
    .selectFrom('vault_plan')
    .selectAll()
    .where('vault_id', '=', vaultId)
    .orderBy('id', 'desc')
    .execute()
}

export async function savedBy(db: Database, plan: VaultPlan): Promise<{ times: number; amount: number }> {
  return db
    .selectFrom('vault_record')
    .select(({ fn }) => fn.countAll<number>().as('times'))
    .select(sql<number>`coalesce(sum(amount), 0)`.as('amount'))
    .where('plan_id', '=', plan.id)
    .executeTakeFirstOrThrow()
}

/** After every change of a vault, also its end. The owner reads the words where the vault shows. */
export async function vaultChanged(
  change: Change,
  tell: Tell,
  { id: vault_id, user_id }: Vault,
  msg: string,
): Promise<void> {
  await change.updateTable('vault').set({ touched_at: Date.now() }).where('id', '=', vault_id).execute()
  const { partner } = await bookOf(change, user_id)
  const type = TMMessageBodyType.vaultChange
  await tell(user_id, { type, data: { user_id, vault_id, msg } })
  if (partner) await tell(partner.id, { type, data: { user_id, vault_id, msg: null } })
}

/** The only way in which a balance changes. */
export async function bookMovement(change: Change, record: Insertable<VaultRecordTable>): Promise<void> {
  await change.insertInto('vault_record').values(record).execute()
}

export async function isWalletEmpty(db: Database, userId: number): Promise<boolean> {
  const row = await db.selectFrom('empty_wallet').selectAll().where('user_id', '=', userId).executeTakeFirst()
  return row !== undefined
}

export const yuan = (cents: number) => `¥${(cents / 100).toFixed(2)}`
