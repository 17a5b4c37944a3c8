import { sql } from 'kysely'
import type { Api } from '../../core/Api'
import { type Book, billsOf, bookOf } from '../../core/book'
import type { Database } from '../../core/database'
import type { Category } from '../../core/schema'

const remarksKept = 3

export function categoryRoutes(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/configs/v2', {}, async ({ caller, origin }) => {
    const categories = await db.selectFrom('category').selectAll().orderBy('sort').execute()
    const uses = await usesOf(db, await bookOf(db, caller.id))
    const of = (flowType: string) => categories.filter((category) => category.flow_type === flowType)
    const icon = ({ picture }: Category) => `${origin}/icons/${picture}`

    const full = (category: Category) => ({
      id: category.id,
      name: category.name,
      custom: false,
      color: '',
      icon: icon(category),
      count: uses.get(category.id)?.count ?? 0,
      sort: category.sort,
      regular_count: 0,
      remarks: uses.get(category.id)?.remarks ?? [],
    })
    const named = (category: Category) => ({ [category.name]: { image: icon(category) } })
    const both = <Form>(form: (category: Category) => Form) => ({
      expense: of('expense').map(form),
      income: of('income').map(form),
    })
    const { expense, income } = both(full)
    return {
      types: { expense, income },
      types_v2: both(named),
      types_v3: {
        expense: { active: expense, in_active: [] },
        income: { active: income, in_active: [] },
      },
      store_url: `${origin}/icons/saving.svg`,
      keeper_character_keywords: [],
    }
  })
}

/** How often a category was used in this book, and the last remarks written with it. */
async function usesOf(db: Database, book: Book): Promise<Map<number, { count: number; remarks: string[] }>> {
  const rows = await billsOf(db, book)
    .select(['category_id', 'remark'])
    .select(({ fn }) => fn.countAll<number>().as('count'))
    .groupBy(['category_id', 'remark'])
    .orderBy(sql`max(id)`, 'desc')
    .execute()
  const uses = new Map<number, { count: number; remarks: string[] }>()
  for (const { category_id, remark, count } of rows) {
    const use = uses.get(category_id) ?? { count: 0, remarks: [] }
    use.count += count
    if (remark && use.remarks.length < remarksKept) use.remarks.push(remark)
    uses.set(category_id, use)
  }
  return uses
}
