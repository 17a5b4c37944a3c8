import { beforeEach, expect, test } from 'vitest'
import { FlowType } from '../../../../shared/records/bill'
import { CalenderType, FormBillEnum } from '../../../../shared/records/billChoices'
import type { ReportFlowListModel } from '../../../../shared/records/report'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { userStore } from '../../account/UserStore'
import { ReportDateController } from '../ReportDateController'
import { ReportRanking } from './ReportRanking'

const { expense } = FlowType
const { all, self, ta } = FormBillEnum
const [me, partner] = [11, 22]

beforeEach(() => {
  userStore().saveUserInfoJson({ id: me })
  userStore().saveFriendInfoJson({ id: partner })
})

const bills = (count: number, amount_user: number, flow_type = 'expense') =>
  Array.from({ length: count }, () => ({ id: 1, amount: 100, amount_user, flow_type }))

/** Three pages: mine, then mostly income, then those of the partner. */
const pages = [bills(7, me), [...bills(3, me), ...bills(5, partner, 'income')], bills(2, partner)]
const counts = { total: 17, expense_total: 12, self_expense_total: 10, ta_expense_total: 2 }

function aRanking() {
  let isThere = true
  const calls = answerCalls({
    'GET /api/flows/interval': ({ query }: HttpRequest) =>
      isThere ? { ...counts, list: pages[Number(query?.page) - 1] ?? [] } : { code: -1, data: null, msg: '' },
  })
  const dates = new ReportDateController(CalenderType.month, '2026-03-01')
  const ranking = new ReportRanking(dates)
  const load = async () => {
    const replies = await ranking.load({ isAsked: false })
    ranking.show(replies.map(({ data }) => data as ReportFlowListModel))
  }
  const stopServer = (isStopped: boolean) => {
    isThere = !isStopped
  }
  return { ranking, dates, calls, load, stopServer }
}

test('four bills, then the whole page, then the next; who has none there gets pages until one brings some', async () => {
  const { ranking, calls, load, stopServer } = aRanking()
  await load()
  const shown = () => [all, self, ta].map((scope) => ranking.billsOf(expense, scope).length)
  expect([shown(), ranking.countOf(expense, ta)]).toEqual([[4, 4, 0], 2])
  await ranking.loadMore(expense, self)
  expect([shown(), calls.length]).toEqual([[4, 7, 0], 1])
  stopServer(true)
  await ranking.loadMore(expense, self)
  expect(shown()).toEqual([4, 7, 0])
  stopServer(false)
  await ranking.loadMore(expense, self)
  expect(shown()).toEqual([4, 10, 0])
  await ranking.loadMore(expense, ta)
  expect(shown()).toEqual([4, 10, 2])
  // After a change all of it is loaded again, and nothing closes under somebody's finger.
  calls.length = 0
  await load()
  expect([shown(), calls.length]).toEqual([[4, 10, 2], 3])
})

test('a period that was loaded is there at once, until a bill changes', async () => {
  const { dates, calls, load } = aRanking()
  await load()
  dates.showNextPeriod()
  await load()
  dates.showPreviousPeriod()
  await load()
  expect(calls).toHaveLength(2)
  await load()
  dates.showNextPeriod()
  await load()
  expect(calls).toHaveLength(4)
})

test('a page that comes after a change is neither shown nor kept', async () => {
  const { ranking, calls, load } = aRanking()
  await load()
  await ranking.loadMore(expense, self)
  await Promise.all([ranking.loadMore(expense, self), load()])
  expect(ranking.billsOf(expense, self)).toHaveLength(7)
  await ranking.loadMore(expense, self)
  expect(ranking.billsOf(expense, self)).toHaveLength(10)
  expect(calls.map(({ query }) => query?.page)).toEqual([1, 2, 1, 2])
})
