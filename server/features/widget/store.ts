import { groupBy } from '../../../shared/groupBy'
import { type Book, billsOf } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import { requireRoom } from '../../core/requireRoom'
import { categoriesOf } from '../category/store'

interface Content {
  image: string
  categoryIds: number[]
}

/** A person's widgets, the oldest first, each with its categories as they are now. */
export async function widgetsOf(db: Database, userId: number) {
  const widgets = await db
    .selectFrom('widget')
    .selectAll()
    .where('user_id', '=', userId)
    .orderBy('id')
    .execute()
  const categories = await db
    .selectFrom('widget_category')
    .innerJoin('widget', 'widget.id', 'widget_id')
    .innerJoin('category', 'category.id', 'category_id')
    .selectAll('category')
    .select('widget_id')
    .where('widget.user_id', '=', userId)
    .orderBy('place')
    .execute()
  const ofWidgets = groupBy(categories, ({ widget_id }) => widget_id)
  return widgets.map((widget) => ({ ...widget, categories: ofWidgets.get(widget.id) ?? [] }))
}

/** Cents. */
export async function expenseOn(db: Database, book: Book, day: string): Promise<number> {
  const { sum } = await billsOf(db, book)
    .select(({ fn }) => fn.sum<number | null>('amount').as('sum'))
    .where('day', '=', day)
    .where('flow_type', '=', 'expense')
    .executeTakeFirstOrThrow()
  return sum ?? 0
}

/** Of one person. */
export const mostWidgets = 100

export async function addWidget(change: Change, book: Book, { image, categoryIds }: Content) {
  const own = change.selectFrom('widget').where('user_id', '=', book.userId)
  await requireRoom(own, mostWidgets, '个小组件')
  const { id } = await change
    .insertInto('widget')
    .values(({ selectFrom, fn, lit }) => ({
      user_id: book.userId,
      image,
      number: selectFrom('widget')
        .select(({ eb }) => eb(fn.coalesce(fn.max('number'), lit(0)), '+', 1).as('next'))
        .where('user_id', '=', book.userId),
    }))
    .returning('id')
    .executeTakeFirstOrThrow()
  await fillWidget(change, book, id, categoryIds)
  return id
}

/** False when the person has no such widget. */
export async function changeWidget(
  change: Change,
  book: Book,
  id: number,
  { image, categoryIds }: Content,
): Promise<boolean> {
  const changed = await change
    .updateTable('widget')
    .set({ image })
    .where('id', '=', id)
    .where('user_id', '=', book.userId)
    .executeTakeFirst()
  if (changed.numUpdatedRows === 0n) return false
  await change.deleteFrom('widget_category').where('widget_id', '=', id).execute()
  await fillWidget(change, book, id, categoryIds)
  return true
}

async function fillWidget(change: Change, book: Book, widget_id: number, ids: number[]): Promise<void> {
  const known = new Set((await categoriesOf(change, book)).map(({ id }) => id))
  if (!ids.every((id) => known.has(id))) throw new Refusal('该类目已被删除，请重新选择')
  await change
    .insertInto('widget_category')
    .values(ids.map((category_id, place) => ({ widget_id, place, category_id })))
    .execute()
}

export async function deleteWidget(change: Change, userId: number, id: number): Promise<void> {
  const deleted = await change
    .deleteFrom('widget')
    .where('id', '=', id)
    .where('user_id', '=', userId)
    .executeTakeFirst()
  if (deleted.numDeletedRows === 0n) throw new Refusal('这个组件已不存在', 404)
}
