import { expect, test } from 'vitest'
import { BelongType, MonthSummaryModel } from '../../../../shared/records/bill'
import { userStore } from '../../account/UserStore'
import { filterDayGroupsByBelong } from './filterDayGroupsByBelong'

test('owner tabs keep their own bills, with sums of their own', () => {
  const bill = (id: number, amount_user: number | null, flow_type = 'expense') => ({
    id,
    amount: id,
    amount_user,
    flow_type,
  })
  const { list } = MonthSummaryModel.fromJson({
    list: [
      {
        date: '2026-12-02',
        expense: 7,
        list: [bill(1, 11), bill(2, 22), bill(4, null), bill(8, 11, 'transfer')],
      },
      { date: '2026-12-01', list: [bill(16, 22, 'income')] },
    ],
  })
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
  const shown = (belong: BelongType) =>
    filterDayGroupsByBelong(list ?? [], belong).map((day) => [
      day.date.slice(-1),
      day.expense,
      day.income,
      day.list?.map(({ id }) => id).join(),
    ])
  expect(shown(BelongType.me)).toEqual([['2', 1, 0, '1,8']])
  expect(shown(BelongType.other)).toEqual([
    ['2', 2, 0, '2'],
    ['1', 0, 16, '16'],
  ])
  expect(shown(BelongType.match)).toEqual([['2', 4, 0, '4']])
  userStore().clearPartnerData()
  expect(shown(BelongType.other)).toEqual([])
})
