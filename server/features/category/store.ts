import { type ExpressionBuilder, type RawBuilder, sql } from 'kysely'
import { bookMonthBefore, bookMonthOfDay, lastStartDay } from '../../../shared/months'
import { shownAddress } from '../../core/addresses'
import { anyOf } from '../../core/anyOf'
import { type Book, isApart, isWithin } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { today } from '../../core/moments'
import { Refusal } from '../../core/Refusal'
import { requireRoom } from '../../core/requireRoom'
import type { Category, Schema } from '../../core/schema'
import { removeBills } from '../bill/store'
import { allDays, type Bills, lookedThrough, stretchesOf } from '../bill/stretches'
import { bringLoneBills } from '../match/bringBills'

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
    .values({ ...values, ...owner, sort: (last ?? 0) + 1, custom: 1 })
    .returning('id')
    .executeTakeFirstOrThrow()
  if (book.pair)
    await takeAlong(change, sql`select *, ${book.userId} as owner from category where id = ${id}`)
  return id
}

interface NamedCategory {
  flow_type: string
  amount_type: string
  amount_type_id?: number | null | undefined
}

/**
 * What a bill keeps of its category. A phone may still name one of an earlier book, or one that is gone: kind and
 * name tell which is meant. `orOther`: where the partner has deleted one meanwhile, a long list isn't held up by it.
 */
export function columnsAmong(categories: Category[], { orOther = false } = {}) {
  // Thousands of bills may look for theirs among hundreds.
  const byId = new Map(categories.map((category) => [`${category.flow_type} ${category.id}`, category]))
  const byName = new Map(categories.map((category) => [`${category.flow_type} ${category.name}`, category]))
  return ({ flow_type, amount_type_id, amount_type }: NamedCategory) => {
    const category =
      byId.get(`${flow_type} ${amount_type_id}`) ??
      byName.get(`${flow_type} ${amount_type}`) ??
      (orOther ? byName.get(`${flow_type} 其他`) : undefined)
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
  { userId }: Pick<Book, 'userId'>,
  id: number,
  values: Pick<Category, 'name' | 'picture'>,
): Promise<void> {
  await change.updateTable('category').set(values).where('id', '=', id).execute()
  await change.updateTable('regular_rule').set(shownColumns(values)).where('category_id', '=', id).execute()
  await sql`update or ignore category set name = ${values.name}, picture = ${values.picture}
    where shared_id = ${id} and user_id = ${userId}`.execute(change)
}

/** Each kind's categories, those in use and the others, in the order that somebody wants to see. */
export async function arrangeCategories(
  change: Change,
  { userId }: Pick<Book, 'userId'>,
  lists: Record<'active' | 'in_active', number[]>[],
): Promise<void> {
  for (const { active, in_active } of lists)
    for (const [isActive, ids] of [in_active, active].entries())
      for (const [sort, id] of ids.entries())
        await change
          .updateTable('category')
          .set({ active: isActive, sort })
          .where(({ eb, and, or }) => or([eb('id', '=', id), and({ shared_id: id, user_id: userId })]))
          .execute()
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
 * never be told apart again. Copies of them may be deleted, but not moved to another one.
 */
export async function requireNoneOfOthers(
  db: Database,
  book: Book,
  id: number,
  areMoved: boolean,
  period = allDays,
): Promise<void> {
  if (!isApart(book)) return
  const refuse = (found: object | undefined) => {
    if (found) throw new Refusal('对方在匹配前就用过这个类目，匹配一周后才能删除哦~')
  }
  const rules = db.selectFrom('regular_rule').select('id').where('category_id', '=', id)
  refuse(await rules.where('brought_by', '<>', book.userId).limit(1).executeTakeFirst())
  const bills = db.selectFrom('bill').where('category_id', '=', id)
  const isOthersBill = sql<boolean>`iif(copy_of is null, brought_by <> ${book.userId},
    ${Number(areMoved)} and entered_by is null and author_id <> ${book.userId})`
  for await (const stretch of stretchesOf(bills, period, lookedThrough)) {
    const others = bills.where(isWithin(stretch)).where(isOthersBill)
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
  if (target) {
    const columns = { category_id: target.id, ...shownColumns(target) }
    await change.updateTable('regular_rule').set(columns).where('category_id', '=', id).execute()
  } else await change.deleteFrom('regular_rule').where('category_id', '=', id).execute()
  // It goes from the widgets too, and one that has no other goes with it.
  await sql`delete from widget where id in (select widget_id from widget_category where category_id = ${id})
    and not exists (select 1 from widget_category where widget_id = widget.id and category_id <> ${id})`.execute(
    change,
  )
  await change.deleteFrom('category').where('shared_id', '=', id).where('user_id', '=', book.userId).execute()
  await change.deleteFrom('category').where('id', '=', id).execute()
}

const columns = sql`flow_type, name, picture, sort, active, custom, first_id`
const copied = sql`flow_type, name, picture, sort, active, custom, coalesce(first_id, id)`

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
 * kind and name tell which are the same. The own list stays, for after the match: there only its owner changes anything.
 */
export async function bringCategories(change: Change, pairId: number, userIds: number[]): Promise<void> {
  const users = sql.join(userIds)
  const own = sql`select *, user_id as owner from category where user_id in (${users})`
  const common = sql`(select id from category where pair_id is null and user_id is null and name = excluded.name)`
  await sql`insert into category (pair_id, ${columns})
    select ${pairId}, ${copied} from ${inPlaces(own)}
    where place <= ${mostCategories} or is_used order by owner, id
    on conflict do update set active = max(active, excluded.active), sort = iif(active, sort, excluded.sort),
      first_id = iif(excluded.first_id in ${common}, excluded.first_id, first_id)`.execute(change)
  await changeRulesAndBudgetsOver(change, pairId)
  await sql`update category as own set shared_id = (select id from category as shared
      where shared.pair_id = ${pairId} and shared.flow_type = own.flow_type and shared.name = own.name)
    where user_id in (${users})`.execute(change)
  await bringLoneBills(change, pairId)
  await sql`update widget_category set category_id = shared_id from category as own
    where own.id = category_id and user_id in (${users}) and shared_id is not null`.execute(change)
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
  // Put into use again they stay so after the next match.
  await takeAlong(change, sql`select *, ${userId} as owner from category where pair_id = ${pairId}`)
}

/** Some of a pair's book join the own lists of those who are named as their `owner`, where there is room. */
const takeAlong = (change: Change, shared: RawBuilder<unknown>) =>
  sql`insert into category (user_id, ${columns}, shared_id)
    select owner, ${copied}, id from ${inPlaces(shared)} as shared
    where place + (select count(*) from category where user_id = owner and flow_type = shared.flow_type) <= ${mostCategories}
    on conflict do update set shared_id = coalesce(shared_id, excluded.shared_id)`.execute(change)

/** After a pairing each goes on with the own list, and with what they have used of the other one's. */
export async function takeCategoriesAlong(change: Change, pairId: number): Promise<void> {
  const isUsedIn = (table: string, which = sql`1`) =>
    sql`exists (select 1 from ${sql.table(table)} where category_id = category.id and author_id = user.id and ${which})`
  await takeAlong(
    change,
    sql`select category.*, user.id as owner from category
      join pair_member using (pair_id) join user on user.id = pair_member.user_id
      where pair_id = ${pairId} and match_code is not null
        and not exists (select 1 from category as own where own.shared_id = category.id and own.user_id = user.id)
        and (${isUsedIn('bill', sql`copy_of is null and acted_by = user.id`)} or ${isUsedIn('regular_rule')}
          or exists (select 1 from widget_category join widget on widget.id = widget_id
            where category_id = category.id and widget.user_id = user.id))`,
  )
  // Nobody is left without any of a kind.
  await sql`insert into category (user_id, ${columns})
    select member.user_id, ${copied} from category join pair_member as member
    where category.pair_id is null and category.user_id is null and member.pair_id = ${pairId}
      and member.user_id in (select id from user where match_code is not null)
      and not exists (select 1 from category as own
        where own.user_id = member.user_id and own.flow_type = category.flow_type and own.active)
    on conflict do update set active = 1`.execute(change)
  await sql`update widget_category set category_id = own.id from widget join ${ownInstead(sql`widget.user_id`)}
    where widget.id = widget_id and old.id = category_id and old.pair_id = ${pairId}`.execute(change)
}

/** Somebody's own category in place of one of a pair's book: what that has come from, or else one of its name. */
const ownInstead = (userId: number | RawBuilder<unknown>) =>
  sql`category as old join category as own on own.id = coalesce(
    (select id from category where shared_id = old.id and user_id = ${userId}),
    (select id from category where user_id = ${userId} and flow_type = old.flow_type and name = old.name))`

const toOwn = (userId: number) =>
  sql`category_id = own.id, category_name = own.name, category_icon = '/icons/' || own.picture from ${ownInstead(userId)}
    where old.id = category_id`

/** The scheduled bills of somebody who is alone again. */
export const changeRulesOver = (change: Change, userId: number) =>
  sql`update regular_rule set ${toOwn(userId)} and author_id = ${userId} and regular_rule.pair_id is null`.execute(
    change,
  )

/** What somebody had entered alone, and has again after a match. */
export const changeLoneBillsOver = (change: Change, userId: number, ids: RawBuilder<number>) =>
  sql`update bill set ${toOwn(userId)} and bill.id in ${ids}`.execute(change)

/** The budgets that somebody has taken out of earlier books into that of a pair. Those of categories that stay there go. */
export async function changeBudgetsOver(
  change: Change,
  userId: number,
  { from, pairId }: { from: RawBuilder<unknown>; pairId: number },
): Promise<void> {
  const isOwn = sql`budget_id in (select id from month_budget where pair_id = ${pairId} and owner_id = ${userId})`
  const isLeft = sql`${isOwn} and category_id in (select id from category where pair_id in ${from})`
  // Looked for once, as each may have a budget in dozens of months.
  const { rows } = await sql<{
    old_id: number
    own_id: number
  }>`select old.id as old_id, own.id as own_id
    from ${ownInstead(userId)} where old.id in (select category_id from category_budget where ${isLeft})`.execute(
    change,
  )
  // The plus has SQLite look for each category among the budgets, and not the other way round.
  await sql`update or ignore category_budget set category_id = value ->> 'own_id'
    from json_each(${JSON.stringify(rows)}) where category_id = value ->> 'old_id' and +${isOwn}`.execute(
    change,
  )
  await sql`delete from category_budget where ${isLeft}`.execute(change)
}

/** They may have come from another book, with its categories. */
async function changeRulesAndBudgetsOver(change: Change, pairId: number): Promise<void> {
  // Those of earlier months never change books. The last one may come back from a match of some days.
  const { year, month } = bookMonthBefore(bookMonthOfDay(today(), lastStartDay))
  const budgets = sql`(select id from month_budget
    where pair_id = ${pairId} and (year, month) >= (${year}, ${month}))`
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
