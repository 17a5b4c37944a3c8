import { type Kysely, sql } from 'kysely'

const steps = [
  sql`create table asset (
    id integer primary key autoincrement,
    user_id integer not null references user (id) on delete cascade,
    name text not null,
    icon text not null,
    type_name text not null,
    opening_balance integer not null,
    sort integer not null
  ) strict`,
  sql`create index asset_by_user on asset (user_id, sort)`,
  // A check can't be changed, so the column is made anew: money also leaves an account.
  sql`alter table bill add column cents integer not null default 0
    check (cents >= 0 or flow_type in ('record', 'transfer'))`,
  sql`update bill set cents = amount`,
  sql`alter table bill drop column amount`,
  sql`alter table bill rename column cents to amount`,
  sql`alter table bill add column balance_before integer`,
  // What was named before there were accounts is only a name.
  sql`update bill set asset_id = null where asset_id is not null`,
  sql`update regular_rule set asset_id = null, asset_name = ''`,
  sql`create index bill_by_asset on bill (asset_id, day, flow_type, amount) where asset_id is not null`,
]

export async function up(db: Kysely<unknown>): Promise<void> {
  for (const step of steps) await step.execute(db)
}
