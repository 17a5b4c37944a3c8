import { setTimeout as pause } from 'node:timers/promises'
import { type RawBuilder, type Selectable, sql } from 'kysely'
import type { Api, Services } from '../../core/Api'
import { billsOf, isWithin } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { now } from '../../core/moments'
import { nextSize } from '../../core/nextSize'
import { Refusal } from '../../core/Refusal'
import type { Schema, User } from '../../core/schema'
import { othersFirst } from '../../core/Turns'
import { allDays, stretchesOf } from '../bill/stretches'
import { keyOf, keysOf, removeObject } from '../file/store'
import { forgetLogsOf } from '../operator/logs'
import { endOtherWays } from './sessions'

/** Rows that go in one change, first and at most, and ms until the next one: others wait for no more. */
const [firstSize, atOnce] = [200, 1000]
const pauseBetween = 20

/** What is left of somebody is an empty account in the same place: old bills of a former partner name their author. */
const nobody = (): Omit<User, 'id'> => ({
  nickname: '',
  avatar: '',
  gender: 0,
  birthday: '',
  match_code: null,
  app_version: '',
  is_registered: 0,
  registered_at: now(),
  login_kind: 'phone',
  new_home_page: 1,
  show_ocr: 0,
  im_name: null,
  last_video_at: 0,
  clock_ahead: 0,
})

/** Nobody signs in to the account any more. Returns the hashes of the sign-ins that it ends. */
export async function closeAccount(change: Change, userId: number): Promise<string[]> {
  const vault = await change.selectFrom('vault').select('id').where('user_id', '=', userId).executeTakeFirst()
  if (vault) throw new Refusal('请先注销账号下的所有小金库')
  // The earlier ones go with what else belongs to the account.
  const ended = await change
    .deleteFrom('session')
    .where('user_id', '=', userId)
    .where('ended_at', 'is', null)
    .returning('token_hash')
    .execute()
  await endOtherWays(change, userId)
  for (const table of ['waiting_session', 'identity'] as const)
    await change.deleteFrom(table).where('user_id', '=', userId).execute()
  await change.updateTable('user').set(nobody()).where('id', '=', userId).execute()
  await change.insertInto('closed_account').values({ user_id: userId }).execute()
  await removeRows(change, userId)
  return ended.map((session) => session.token_hash)
}

/**
 * What accounts leave behind: first of all those that have `justClosed`, or after a start all that were closed before the
 * server ended.
 */
export async function clearClosedAccounts(api: Api, justClosed?: number[]): Promise<void> {
  const { db, logsFolder, log } = api.services
  const cutOff = db.selectFrom('closed_account').select('user_id')
  // Whoever closes one meanwhile comes next time: it could go on for ever.
  const closed = justClosed?.splice(0) ?? (await cutOff.execute()).map(({ user_id }) => user_id)
  for (const id of closed) await lookAtOthersAgain(api, id)
  const clear = async ({ user_id: userId, looks }: Selectable<Schema['closed_account']>) => {
    for (let [size, isLeft] = [firstSize, true]; isLeft; await pause(pauseBetween)) {
      const begin = performance.now()
      isLeft = !(await api.change((change) => removeRows(change, userId, size)))
      size = nextSize(size, begin, atOnce)
    }
    await removeBrought(db, userId)
    await removeUploads(api.services, userId)
    await forgetLogsOf(logsFolder, userId)
    await db.deleteFrom('closed_account').where('user_id', '=', userId).where('looks', '=', looks).execute()
  }
  for (const closed of await db.selectFrom('closed_account').selectAll().execute())
    await clear(closed).catch((error) => log(`a closed account leaves something behind: ${error}`))
}

/**
 * Of a former partner who has left before, nobody sees now what stood in the book of the two, and of those whose pictures a
 * partner had brought along, what stood there of them.
 */
async function lookAtOthersAgain(api: Api, userId: number): Promise<void> {
  // All at once they are hundreds of thousands, where hundreds have matched each other.
  for (const partner of await partnersOf(api.services.db, userId)) {
    await othersFirst()
    const theirs = sql`select other.user_id from pair_member as own join pair on pair.id = own.pair_id
      join pair_member as other using (pair_id) where own.user_id = ${partner} and term_ends_at is null`
    await api.change((change) =>
      sql`insert into closed_account (user_id) select id from user
        where match_code is null and id in (select ${partner} union ${theirs})
        on conflict do update set looks = looks + 1`.execute(change),
    )
  }
}

/** With the person, and the mascots. */
async function partnersOf(db: Database, userId: number): Promise<number[]> {
  const { rows } = await sql<{ user_id: number }>`select distinct other.user_id
    from pair_member as own join pair_member as other using (pair_id) where own.user_id = ${userId}`.execute(
    db,
  )
  return rows.map(({ user_id }) => user_id)
}

/**
 * Removes some rows of what belongs to the account alone, and gives whether nothing is left. What it shared with a
 * former partner stays for that person's history, until that account is closed too.
 */
async function removeRows(change: Change, userId: number, size = firstSize): Promise<boolean> {
  // The bills of a former partner keep the names of the accounts.
  const onAssets = sql`select id from bill
    where asset_id in (select id from asset where user_id = ${userId}) limit ${size}`
  const freed = await sql`update bill set asset_id = null where id in (${onAssets})`.execute(change)
  let left = size - Number(freed.numAffectedRows)
  if (left === 0) return false
  for (const { table, key, belongs } of await belongings(change, userId)) {
    const some = sql`select ${key} from ${table} where ${belongs} limit ${left}`
    const { numAffectedRows } = await sql`delete from ${table} where (${key}) in (${some})`.execute(change)
    left -= Number(numAffectedRows)
    if (left === 0) return false
  }
  await sql`update pair_member set ended_at = coalesce(ended_at, ${now()}), nickname = null, avatar = null, gender = null
    where pair_id in ${unreadBooks(userId)}`.execute(change)
  return true
}

/** Only who can sign in has a code. */
const hasReader = (pairId: RawBuilder<unknown>) =>
  sql`exists (select 1 from pair_member as reader join user on user.id = reader.user_id
    where reader.pair_id = ${pairId} and match_code is not null)`

/** Those with the mascot, and with former partners who have closed their accounts as well. */
const unreadBooks = (userId: number) =>
  sql`(select pair_id from pair_member as own where user_id = ${userId} and not ${hasReader(sql`own.pair_id`)})`

interface Belonging {
  table: RawBuilder<unknown>
  key: RawBuilder<unknown>
  belongs: RawBuilder<unknown>
}

/** The bills of somebody alone, whatever is declared to go with a user, and whole books that nobody else reads. */
async function belongings(change: Change, userId: number): Promise<Belonging[]> {
  const { rows } = await sql<Record<'name' | 'column' | 'parent' | 'key', string>>`
    select child.name, "from" as "column", "table" as parent,
      (select group_concat(name) from pragma_table_info(child.name) where pk) as key
    from sqlite_schema as child, pragma_foreign_key_list(child.name)
    where child.type = 'table' and child.name <> 'pair_member'
      and ("table" = 'pair' or ("table" = 'user' and on_delete = 'CASCADE'))`.execute(change)
  const own = sql`= ${userId}`
  const shared = sql`in ${unreadBooks(userId)}`
  return [
    { table: sql`regular_rule`, key: sql`id`, belongs: sql`author_id ${own}` },
    { table: sql`bill`, key: sql`id`, belongs: sql`author_id ${own} and pair_id is null` },
    // Nobody opens the chat of a match that has ended.
    {
      table: sql`chat_message`,
      key: sql`id`,
      belongs: sql`sender_id ${own} and json_extract(body, '$.text') is not null`,
    },
    // With its month, or its note of a day, each would take hundreds along.
    {
      table: sql`journal_bill`,
      key: sql`entry_id, bill_id`,
      belongs: sql`entry_id in (select id from journal_entry where user_id ${own})`,
    },
    {
      table: sql`category_budget`,
      key: sql`budget_id, category_id`,
      belongs: sql`budget_id in (select id from month_budget where pair_id ${shared})`,
    },
    ...rows.map(({ name, column, parent, key }) => ({
      table: sql.table(name),
      key: sql.raw(key),
      belongs: sql`${sql.ref(column)} ${parent === 'pair' ? shared : own}`,
    })),
  ]
}

/** What somebody had entered alone has gone along into each match, and shows in no former partner's history. */
async function removeBrought(db: Database, userId: number): Promise<void> {
  const books = db.selectFrom('pair_member').select('pair_id as id').where('user_id', '=', userId)
  for (const pair of await books.execute()) {
    await othersFirst()
    const bills = billsOf(db, { userId, pair })
    for await (const stretch of stretchesOf(bills, allDays)) {
      const brought = bills.where(isWithin(stretch)).where('brought_by', '=', userId)
      // One on an account of the partner is in its balance.
      const ids = brought.where('asset_id', 'is', null).select('id')
      await db.deleteFrom('bill').where('id', 'in', ids).execute()
    }
  }
}

/** As far as no former partner sees them in the history. */
async function removeUploads(
  { db, filesFolder }: Pick<Services, 'db' | 'filesFolder'>,
  userId: number,
): Promise<void> {
  const unseen = new Set(await keysOf(filesFolder, userId))
  if (unseen.size === 0) return
  for await (const address of picturesOfHistory(db, userId))
    unseen.delete(keyOf(address.replace(/^https?:\/\/[^/]+/, '')))
  for (const key of unseen) await removeObject(filesFolder, key)
}

async function* picturesOfHistory(db: Database, userId: number): AsyncGenerator<string> {
  const avatars = db.selectFrom('pair_member').select('avatar').where('user_id', '=', userId)
  for (const { avatar } of await avatars.execute()) if (avatar) yield avatar
  // Former partners may have brought them into books of their own. Two may have matched thousands of times: each of these
  // books is looked at once.
  const seen = new Set<number>()
  for (const partner of await partnersOf(db, userId)) {
    await othersFirst()
    const { rows } = await sql<{ pair_id: number }>`select pair_id from pair_member as book
      where user_id = ${partner} and ${hasReader(sql`book.pair_id`)}`.execute(db)
    for (const { pair_id } of rows) {
      if (seen.has(pair_id)) continue
      seen.add(pair_id)
      yield* picturesOfBook(db, pair_id)
    }
  }
}

async function* picturesOfBook(db: Database, pairId: number): AsyncGenerator<string> {
  for (let last = 0; last >= 0; ) {
    const bills = await db
      .selectFrom('bill')
      .select(['id', 'images'])
      .where('pair_id', '=', pairId)
      .where(sql<boolean>`images <> '[]'`)
      .where('id', '>', last)
      .orderBy('id')
      .limit(atOnce)
      .execute()
    for (const { images } of bills) yield* JSON.parse(images) as string[]
    last = bills.at(-1)?.id ?? -1
    await (last < 0 ? othersFirst() : pause(pauseBetween))
  }
}
