import { randomUUID } from 'node:crypto'
import { addDays, formatDate } from '../../shared/dates'
import { bookOf } from '../core/book'
import type { Change } from '../core/database'
import { addCategory, categoriesOf, categoryColumns } from '../features/category/store'

const perInsert = 100
const billsPerDay = 8

/** A category with so many bills until today, and two scheduled ones from tomorrow. Gives its name. */
export async function fillCategory(change: Change, userId: number, billCount: number): Promise<string> {
  const book = await bookOf(change, userId)
  const names = (await categoriesOf(change, book)).map(({ name }) => name)
  const name =
    Array.from('一二三四五六七八九', (number) => `旧账${number}`).find((name) => !names.includes(name)) ??
    '旧账'
  const amount_type_id = await addCategory(change, book, {
    flow_type: 'expense',
    name,
    picture: 'notebook.svg',
  })
  const common = {
    ...(await categoryColumns(change, book, { flow_type: 'expense', amount_type: name, amount_type_id })),
    pair_id: book.pair?.id ?? null,
    author_id: userId,
    flow_type: 'expense',
    asset_id: null,
    asset_name: '',
  }
  const today = formatDate(new Date())
  const bills = Array.from({ length: billCount }, (_, index) => {
    const day = addDays(today, -Math.floor(index / billsPerDay))
    return {
      ...common,
      acted_by: userId,
      owner_id: index % 3 ? userId : null,
      amount: 100 + index,
      remark: `第${index + 1}笔`,
      day,
      flow_time: `${day} 12:00`,
      asset_icon: '',
      images: '[]',
      request_id: randomUUID(),
    }
  })
  for (let start = 0; start < bills.length; start += perInsert) {
    await change
      .insertInto('bill')
      .values(bills.slice(start, start + perInsert))
      .execute()
  }
  const rule = { ...common, owner_id: userId, method: 'monthly', start_day: today, end_day: null }
  const next_day = addDays(today, 1)
  await change
    .insertInto('regular_rule')
    .values([
      { ...rule, next_day, amount: 5900, remark: '会员', period: '8' },
      { ...rule, next_day, amount: 3000, remark: '订阅', period: 'monthly_end' },
    ])
    .execute()
  return name
}
