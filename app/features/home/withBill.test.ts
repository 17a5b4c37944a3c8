import { expect, test } from 'vitest'
import { groupBy } from '../../../shared/groupBy'
import { BillFlowModel, MonthSummaryModel } from '../../../shared/records/bill'
import { withBill, withoutBill } from './withBill'

const me = 1

const bill = (id: number, day: string, flow_type: string, amount: number, amount_user: number | null) =>
  BillFlowModel.fromJson({ id, datetime: day, flow_time: `${day} 12:0${id}`, flow_type, amount, amount_user })

/** As the server sums up a month. */
function monthOf(bills: BillFlowModel[]): MonthSummaryModel {
  const figures = (some: BillFlowModel[]) => {
    const sum = (kind: string) =>
      some.reduce((all, { flow_type, amount }) => all + (flow_type === kind ? amount : 0), 0)
    return { income: sum('income'), expense: sum('expense') }
  }
  const newest = bills.toSorted((one, other) => other.flow_time.localeCompare(one.flow_time))
  const [all, self] = [figures(bills), figures(bills.filter(({ amount_user }) => amount_user === me))]
  const ta = figures(bills.filter(({ amount_user }) => amount_user !== null && amount_user !== me))
  const ofOwner = (owner: string, { income, expense }: typeof all) => ({
    [`${owner}_income`]: income,
    [`${owner}_expense`]: expense,
    [`${owner}_remain`]: income - expense,
  })
  return MonthSummaryModel.fromJson({
    total_income: all.income,
    total_expense: all.expense,
    remain: all.income - all.expense,
    ...ofOwner('self', self),
    ...ofOwner('ta', ta),
    list: [...groupBy(newest, ({ datetime }) => datetime)].map(([date, list]) => ({
      date,
      ...figures(list),
      list,
    })),
  })
}

const bills = [
  bill(1, '2026-12-03', 'expense', 1000, me),
  bill(2, '2026-12-05', 'income', 5000, 2),
  bill(3, '2026-12-05', 'expense', 300, null),
]

test.each([
  ['a new one of a new day', bill(4, '2026-12-04', 'expense', 250, me)],
  ['a new one among others', bill(4, '2026-12-05', 'income', 250, null)],
  ['one that costs more', bill(3, '2026-12-05', 'expense', 900, null)],
  ['one that is of another day, kind and person', bill(1, '2026-12-05', 'income', 1000, 2)],
])('%s shows as the server will send it', (_name, saved) => {
  const others = bills.filter(({ id }) => id !== saved.id)
  expect(withBill(monthOf(bills), saved, me)).toEqual(monthOf([...others, saved]))
})

test('one that was deleted is gone from its day and the sums, and the day with its last one', () => {
  for (const { id } of bills) {
    const others = bills.filter((other) => other.id !== id)
    expect(withoutBill(monthOf(bills), id, me)).toEqual(monthOf(others))
  }
})
