import { type Kysely, sql } from 'kysely'

const steps = [
  sql`alter table vault_plan add column missed integer not null default 0`,
  sql`alter table vault_plan add column missed_since text`,
  // "支付宝余额不足，2027-01-10 的自动攒钱没有成功"
  sql`update vault_plan set missed = 1, missed_since = substr(vault.problem, 9, 10) from vault
    where vault.id = vault_id and vault.problem is not null
      and vault_plan.id = (select max(id) from vault_plan where vault_id = vault.id)`,
  sql`alter table vault drop column problem`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
