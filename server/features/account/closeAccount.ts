import { sql } from 'kysely'
import type { Services } from '../../core/Api'
import type { Change } from '../../core/database'
import { now } from '../../core/moments'
import { Refusal } from '../../core/Refusal'
import { deleteAsset } from '../asset/store'
import { removeFilesOf } from '../file/store'
import { forgetLogsOf } from '../operator/logs'

const pairTables = [
  'plan',
  'wish',
  'month_target',
  'month_budget',
  'monthly_report',
  'category',
  'butler',
  'chat_message',
  'chat_reader',
] as const

/**
 * Deletes an account and what belongs to it alone. What it shared with a former partner stays for that person's
 * history. Returns the hashes of the sign-ins that it ends.
 */
export async function closeAccount(change: Change, userId: number): Promise<string[]> {
  const vault = await change.selectFrom('vault').select('id').where('user_id', '=', userId).executeTakeFirst()
  if (vault) throw new Refusal('请先注销账号下的所有小金库')
  const sessions = change.selectFrom('session').select('token_hash').where('user_id', '=', userId)
  const ended = await sessions.execute()

  const withMascot = change
    .selectFrom('pair_member')
    .innerJoin('pair', 'pair.id', 'pair_id')
    .select('pair.id')
    .where('user_id', '=', userId)
    .where('term_ends_at', 'is not', null)
  for (const table of ['bill', 'regular_rule'] as const) {
    await change
      .deleteFrom(table)
      .where(({ and, eb, or }) =>
        or([eb('pair_id', 'in', withMascot), and([eb('pair_id', 'is', null), eb('author_id', '=', userId)])]),
      )
      .execute()
  }
  for (const table of pairTables) await change.deleteFrom(table).where('pair_id', 'in', withMascot).execute()
  await change.deleteFrom('pair_member').where('pair_id', 'in', withMascot).execute()

  const assets = change.selectFrom('asset').select('id').where('user_id', '=', userId)
  for (const { id } of await assets.execute()) await deleteAsset(change, id)

  // Deleting the user takes along whatever is declared to go with one. What only names its author, such as an old
  // bill, finds an empty account in the same place when the change ends.
  await sql`pragma defer_foreign_keys = on`.execute(change)
  await change.deleteFrom('user').where('id', '=', userId).execute()
  await change.insertInto('user').values({ id: userId, nickname: '', registered_at: now() }).execute()
  return ended.map((session) => session.token_hash)
}

/** What a closed account has uploaded goes too, as far as no former partner sees it in the history. */
export async function removeUploads(services: Services, userId: number): Promise<void> {
  const { db, filesFolder, logsFolder } = services
  const { rows } = await sql<{ address: string }>`
    select value as address from bill, json_each(images) union select avatar from pair_member where avatar <> ''
  `.execute(db)
  const used = rows.map(({ address }) => address)
  await removeFilesOf(filesFolder, userId, used)
  await forgetLogsOf(logsFolder, userId)
}
