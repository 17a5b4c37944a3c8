import { type ExpressionBuilder, type RawBuilder, sql } from 'kysely'
import { shownAddress } from '../../core/addresses'
import { anyOf } from '../../core/anyOf'
import { type Book, hasRealPartner, isApart, isWithin } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import { requireRoom } from '../../core/requireRoom'
import type { Category, Schema } from '../../core/schema'
import { removeBills } from '../bill/store'
import { allDays, type Bills, lookedThrough, stretchesOf } from '../bill/stretches'
import { bringLoneBills, leaveCategories } from '../match/bringBills'

const storedPicture = ({ picture }: Pick<Category, 'picture'>) => `/icons/${picture}`
export const shownPicture = (category: Pick<Category, 'picture'>, origin: string) =>
  shownAddress(storedPicture(category), origin)

export function isOfBook({ userId, pair }: Book) {
  return ({ eb }: ExpressionBuilder<Schema, 'category'>) =>
    pair ? eb('pair_id', '=', pair.id) : eb('user_id', '=', userId)
}

/** Of both kinds, in the order in which they are shown. */
export function categoriesOf(db: Database, book: Book): Promise<Category[]> {
  return db
    .selectFrom('category')
    .selectAll()
    .where(isOfBook(book))
    .orderBy('active', 'desc')
    .orderBy('sort')
    .orderBy('id')
    .execute()
}

export async function requireCategory(db: Database, book: Book, id: number): Promise<Category> {
  const category = await db
    .selectFrom('category')
    .selectAll()
    .where(isOfBook(book))
    .where('id', '=', id)
    .executeTakeFirst()
  if (!category) throw new Refusal('该类目已被删除', 404)
  return category
}

/** Of each kind in a book. */
export const mostCategories = 300

/** In use, and last of all. */
export async function addCategory(
  change: Change,
  book: Book,
  values: Pick<Category, 'flow_type' | 'name' | 'picture'>,
): Promise<number> {
  const ofBook = change.selectFrom('category').where(isOfBook(book))
  await requireRoom(ofBook.where('flow_type', '=', values.flow_type), mostCategories, '个类目')
  // Hundreds may come at once, as with earlier bills.
  const { last } = await ofBook.select(({ fn }) => fn.max('sort').as('last')).executeTakeFirstOrThrow()
  const owner = book.pair ? { pair_id: book.pair.id } : { user_id: book.userId }
  const { id } = await change
    .insertInto('category')
    .values({ ...values, ...owner, sort: (last ?? 0) + 1, custom: 1, made_by: book.userId })
    .returning('id')
    .executeTakeFirstOrThrow()
  return id
}

interface NamedCategory {
  flow_type: string
  amount_type: string
  amount_type_id?: number | null | undefined
}

/**
 * What a bill keeps of its category. A phone may still name one of an earlier book, or one that is gone: kind and
 * name tell which is meant.
 */
export function columnsAmong(categories: Category[]) {
  // Thousands of bills may look for theirs among hundreds.
  const byId = new Map(categories.map((category) => [`${category.flow_type} ${category.id}`, category]))
  const byName = new Map(categories.map((category) => [`${category.flow_type} ${category.name}`, category]))
  return ({ flow_type, amount_type_id, amount_type }: NamedCategory) => {
    const category = byId.get(`${flow_type} ${amount_type_id}`) ?? byName.get(`${flow_type} ${amount_type}`)
    if (!category) throw new Refusal('该类目已被删除，请重新选择')
    return { category_id: category.id, ...shownColumns(category) }
  }
}

export const categoryColumns = async (db: Database, book: Book, named: NamedCategory) =>
  columnsAmong(await categoriesOf(db, book))(named)

/** Bills and rules are shown and searched without their category. */
const shownColumns = (category: Pick<Category, 'name' | 'picture'>) => ({
  category_name: category.name,
  category_icon: storedPicture(category),
})

export async function renameCategory(
  change: Change,
  { id, name, custom }: Category,
  values: Pick<Category, 'name' | 'picture'>,
  userId: number,
): Promise<void> {
  // The common ones are nobody's until somebody gives them another name.
  const named = custom || values.name === name ? values : { ...values, made_by: userId }
  await change.updateTable('category').set(named).where('id', '=', id).execute()
  await change.updateTable('regular_rule').set(shownColumns(values)).where('category_id', '=', id).execute()
}

/** What bills show of a category, if there still is one. */
export async function shownInBills(change: Change, id: number) {
  const category = await change
    .selectFrom('category')
    .select(['name', 'picture'])
    .where('id', '=', id)
    .executeTakeFirst()
  return category && shownColumns(category)
}

/**
 * Whoever had bills before a new match has them under their categories after it: those of a category that is deleted could
 * never be told apart again.
 */
export async function requireNoneOfOthers(
  db: Database,
  book: Book,
  id: number,
  period = allDays,
): Promise<void> {
  if (!isApart(book)) return
  const isOthers = sql<boolean>`brought_by <> ${book.userId}`
  const refuse = (found: object | undefined) => {
    if (found) throw new Refusal('对方在匹配前就用过这个类目，匹配一周后才能删除哦~')
  }
  const rules = db.selectFrom('regular_rule').select('id').where('category_id', '=', id)
  refuse(await rules.where(isOthers).limit(1).executeTakeFirst())
  const bills = db.selectFrom('bill').where('category_id', '=', id)
  for await (const stretch of stretchesOf(bills, period, lookedThrough)) {
    const others = bills.where(isWithin(stretch)).where('copy_of', 'is', null).where(isOthers)
    refuse(await others.select('id').limit(1).executeTakeFirst())
  }
}

/** Before their category is deleted: those in `moved`, or all where nothing is said, go along to another one. */
export async function takeBillsOut(
  change: Change,
  book: Book,
  bills: Bills,
  target: Category | null,
  moved: number[] | undefined,
): Promise<void> {
  if (!target || moved)
    await removeBills(change, book, moved ? bills.where('id', 'not in', anyOf(moved)) : bills)
  if (!target) return
  const columns = { category_id: target.id, ...shownColumns(target) }
  await change.updateTable('bill').set(columns).where('id', 'in', bills.select('id')).execute()
}

/** Its scheduled bills go along to another one, or are deleted with it. Its budgets end. */
export async function deleteCategory(
  change: Change,
  book: Book,
  { id }: Category,
  target: Category | null,
): Promise<void> {
  const { partner } = book
  if (partner && hasRealPartner(book)) await keepFor(change, partner.id, id)
  if (target) {
    const columns = { category_id: target.id, ...shownColumns(target) }
    await change.updateTable('regular_rule').set(columns).where('category_id', '=', id).execute()
  } else await change.deleteFrom('regular_rule').where('category_id', '=', id).execute()
  // It goes from the widgets too, and one that has no other goes with it.
  await sql`delete from widget where id in (select widget_id from widget_category where category_id = ${id})
    and not exists (select 1 from widget_category where widget_id = widget.id and category_id <> ${id})`.execute(
    change,
  )
  await change.deleteFrom('category').where('id', '=', id).execute()
}

const columns = sql`flow_type, name, picture, sort, active, custom, made_by, first_id`
const copied = sql`flow_type, name, picture, sort, active, custom, made_by, coalesce(first_id, id)`

/**
 * Somebody whose partner has deleted it has it again after the match, out of use: all there are may have gone. A common one
 * that the partner has renamed before has its own name again.
 */
async function keepFor(change: Change, userId: number, id: number): Promise<void> {
  await sql`insert or ignore into category (user_id, ${columns})
    select ${userId}, kept.flow_type, kept.name, kept.picture, kept.sort, 0, kept.custom,
      iif(kept.custom or kept.made_by, ${userId}, null), coalesce(kept.first_id, kept.id)
    from category as gone join category as kept
      on kept.id = iif(coalesce(gone.made_by, ${userId}) = ${userId}, gone.id, iif(gone.custom, null, gone.first_id))
    where gone.id = ${id}`.execute(change)
}

/** Somebody new begins with the common list. */
export async function addFirstCategories(db: Database, userId: number): Promise<void> {
  await sql`insert into category (user_id, ${columns})
    select ${userId}, ${copied} from category where pair_id is null and user_id is null order by id`.execute(
    db,
  )
}

const isOnBill = sql`(exists (select 1 from bill where category_id = category.id)
  or exists (select 1 from regular_rule where category_id = category.id))`

/** Categories with their places for each `owner`, who takes only so many along: first come those in use. */
const inPlaces = (owned: RawBuilder<unknown>) =>
  sql`(select *, row_number() over (
      partition by owner, flow_type order by is_used desc, active desc, sort, id
    ) as place
    from (select *, ${isOnBill} or exists (select 1 from widget_category where category_id = category.id) as is_used
      from (${owned}) as category))`

/**
 * Whoever comes into a pair's book brings the own categories along, with the bills that were entered without any partner;
 * kind and name tell which are the same.
 */
export async function bringCategories(change: Change, pairId: number, userIds: number[]): Promise<void> {
  const users = sql.join(userIds)
  const own = sql`select *, user_id as owner from category where user_id in (${users})`
  await sql`insert into category (pair_id, ${columns})
    select ${pairId}, ${copied} from ${inPlaces(own)}
    where place <= ${mostCategories} or is_used order by owner, id
    on conflict do update set active = max(active, excluded.active), sort = iif(active, sort, excluded.sort),
      made_by = iif(made_by is excluded.made_by, made_by, null),
      first_id = iif(excluded.custom or excluded.made_by, first_id, excluded.first_id)`.execute(change)
  await bringLoneBills(change, pairId)
  await changeRulesAndBudgetsOver(change, pairId)
  await changeWidgetsOver(change, pairId)
  await leaveCategories(change, pairId)
}

/**
 * Before the mascot's book goes on after another one: what somebody has renamed or deleted since stays away. Where old
 * bills stand under it, it is out of use.
 */
export async function setCategoriesAside(change: Change, pairId: number, userId: number): Promise<void> {
  await sql`delete from category where pair_id = ${pairId}
    and (flow_type, name) not in (select flow_type, name from category where user_id = ${userId})
    and not ${isOnBill}`.execute(change)
  await change.updateTable('category').set({ active: 0 }).where('pair_id', '=', pairId).execute()
}

/** After a pairing each goes on with its categories, but for those that only the other one has made and used. */
export async function takeCategoriesAlong(change: Change, pairId: number): Promise<void> {
  const isUsedIn = (table: string, which = sql`1`) =>
    sql`exists (select 1 from ${sql.table(table)} where category_id = category.id and author_id = user.id and ${which})`
  const own = sql`select category.*, user.id as owner from category
    join pair_member using (pair_id) join user on user.id = pair_member.user_id
    where pair_id = ${pairId} and match_code is not null
      and (coalesce(made_by, user.id) = user.id or not custom and first_id is null or custom and (${isUsedIn('bill', sql`copy_of is null and acted_by = user.id`)} or ${isUsedIn('regular_rule')}))`
  await sql`insert into category (user_id, ${columns})
    select owner, flow_type, name, picture, sort, active, custom, iif(custom or made_by, owner, null),
      coalesce(first_id, id) from ${inPlaces(own)}
    where place <= ${mostCategories} order by owner, id
    on conflict do update set active = excluded.active, picture = excluded.picture, first_id = excluded.first_id`.execute(
    change,
  )
  // A common one that the other has renamed has its own name again, and nobody is left without any of a kind.
  await sql`insert into category (user_id, ${columns})
    select member.user_id, ${copied} from category join pair_member as member
    where category.pair_id is null and category.user_id is null and member.pair_id = ${pairId}
      and member.user_id in (select id from user where match_code is not null) and (exists (select 1 from category as shared
          where shared.pair_id = ${pairId} and not shared.custom and shared.first_id = category.id
            and shared.made_by <> member.user_id)
        or not exists (select 1 from category as own
          where own.user_id = member.user_id and own.flow_type = category.flow_type and own.active))
    on conflict do update set active = 1`.execute(change)
  await changeWidgetsOver(change, pairId)
}

/**
 * Somebody's own category in place of one of the former book. The partner may have given that another name, also that of
 * another one: the name only tells among those that come from the same one, or where there is none.
 */
function ownInstead(userId: number) {
  const isSame = (own: string) => sql`${sql.ref(`${own}.first_id`)} = coalesce(old.first_id, old.id)`
  const hasOther = (which: RawBuilder<unknown>) => sql`exists (select 1 from category as other
    where other.user_id = ${userId} and other.flow_type = old.flow_type and ${which})`
  return sql`from category as old join category as own using (flow_type)
    where own.user_id = ${userId} and iif(own.name = old.name,
      ${isSame('own')} or not ${hasOther(isSame('other'))},
      ${isSame('own')} and (own.name = old.name || old.id
        or not ${hasOther(sql`${isSame('other')} and other.name in (old.name, old.name || old.id)`)}))`
}

/** The scheduled bills of somebody who is alone again. */
export async function changeRulesOver(change: Change, userId: number): Promise<void> {
  await sql`update regular_rule set category_id = own.id, category_name = own.name,
    category_icon = '/icons/' || own.picture ${ownInstead(userId)}
    and old.id = category_id and author_id = ${userId} and regular_rule.pair_id is null`.execute(change)
}

/** What somebody had entered alone, and has again after a match. */
export async function changeLoneBillsOver(
  change: Change,
  userId: number,
  ids: RawBuilder<number>,
): Promise<void> {
  // Where the partner has given its name to another one it comes along as it is called there. None of both is taken for the
  // other: people give no names that are as long as one with a number.
  const isTaken = sql`exists (select 1 from category as own
    where own.user_id = ${userId} and own.flow_type = lost.flow_type and own.name = lost.name)`
  // Two that have become of the same common one stay two.
  const hasTwin = sql`exists (select 1 from category as twin
    where twin.first_id = own.first_id and twin.flow_type = own.flow_type and (twin.user_id = ${userId} and twin.id <> own.id
      or twin.pair_id = lost.pair_id and twin.id <> lost.id
        and exists (select 1 from bill where category_id = twin.id and author_id = ${userId})))`
  await sql`insert or ignore into category (user_id, ${columns})
    select ${userId}, flow_type, name || iif(${isTaken}, id, ''), picture, sort, active, custom, ${userId}, coalesce(first_id, id)
    from category as lost where id in (select category_id from bill where id in ${ids}) and pair_id is not null
      and not exists (select 1 from category as own
        where own.user_id = ${userId} and own.first_id = coalesce(lost.first_id, lost.id)
          and (own.name = lost.name or not ${hasTwin}))`.execute(change)
  await sql`update bill set category_id = own.id, category_name = own.name,
    category_icon = '/icons/' || own.picture ${ownInstead(userId)}
    and old.id = category_id and bill.id in ${ids}`.execute(change)
}

/** The budgets that somebody has taken out of earlier books into that of a pair. Those of categories that stay there go. */
export async function changeBudgetsOver(
  change: Change,
  userId: number,
  { from, pairId }: { from: RawBuilder<unknown>; pairId: number },
): Promise<void> {
  const isOwn = sql`budget_id in (select id from month_budget where pair_id = ${pairId} and owner_id = ${userId})`
  const isLeft = sql`${isOwn} and category_id in (select id from category where pair_id in ${from})`
  // Looked for once, as each may have a budget in dozens of months. Several may have come from the same one.
  const { rows } = await sql<{
    old_id: number
    own_id: number
  }>`select old.id as old_id, min(own.id) as own_id
    ${ownInstead(userId)} and old.id in (select category_id from category_budget where ${isLeft})
    group by old.id`.execute(change)
  // The plus has SQLite look for each category among the budgets, and not the other way round.
  await sql`update or ignore category_budget set category_id = value ->> 'own_id'
    from json_each(${JSON.stringify(rows)}) where category_id = value ->> 'old_id' and +${isOwn}`.execute(
    change,
  )
  await sql`delete from category_budget where ${isLeft}`.execute(change)
}

/** They may have come from another book, with its categories. */
async function changeRulesAndBudgetsOver(change: Change, pairId: number): Promise<void> {
  // Earlier ones never change books.
  const budgets = sql`(select id from month_budget where pair_id = ${pairId} and year >= ${new Date().getFullYear()})`
  const used = sql`(select category_id from regular_rule where pair_id = ${pairId} union
    select category_id from category_budget where budget_id in ${budgets})`
  await sql`insert or ignore into category (pair_id, ${columns})
    select ${pairId}, ${copied} from category where id in ${used} and pair_id is not ${pairId}`.execute(
    change,
  )
  const same = sql`from category as old join category as shared using (flow_type, name)
    where old.id = category_id and old.pair_id is not ${pairId} and shared.pair_id = ${pairId}`
  await sql`update regular_rule set category_id = shared.id ${same} and regular_rule.pair_id = ${pairId}`.execute(
    change,
  )
  await sql`update category_budget set category_id = shared.id ${same} and budget_id in ${budgets}`.execute(
    change,
  )
}

/** The widgets of the two go on with the other book's categories: from the own ones to the pair's, or back. */
async function changeWidgetsOver(change: Change, pairId: number): Promise<void> {
  await sql`update widget_category set category_id = other.id
    from widget, pair_member as member, category as old, category as other
    where widget.id = widget_id and old.id = category_id
      and member.user_id = widget.user_id and member.pair_id = ${pairId}
      and other.flow_type = old.flow_type and other.name = old.name
      and ((old.user_id = widget.user_id and other.pair_id = ${pairId})
        or (old.pair_id = ${pairId} and other.user_id = widget.user_id))`.execute(change)
}
