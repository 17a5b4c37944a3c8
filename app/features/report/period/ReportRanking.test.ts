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

/** The largest first: 60 of mine, then one of the partner. */
const bills = Array.from({ length: 61 }, (_, index) => ({
  id: index + 1,
  amount: 100 - index,
  amount_user: index < 60 ? me : partner,
  flow_type: 'expense',
}))
const counts = { total: 61, expense_total: 61, self_expense_total: 60, ta_expense_total: 1 }

function aRanking() {
  let [isThere, there] = [true, bills]
  const calls = answerCalls({
    'GET /api/flows/interval': ({ query: { page, page_size, amount_user } }: HttpRequest) => {
      if (!isThere || Number(page_size) < 1) return { code: -1, data: null, msg: '' }
      const asked = there.filter((bill) => !amount_user || bill.amount_user === amount_user)
      const last = Number(page) * Number(page_size)
      return { ...counts, list: asked.slice(last - Number(page_size), last) }
    },
  })
  const ranking = new ReportRanking(new ReportDateController(CalenderType.month, '2026-03-01'))
  const load = async () => {
    const replies = await ranking.load({ isAsked: false })
    expect(replies.every(({ isSuccess }) => isSuccess)).toBe(true)
    ranking.show(replies.map(({ data }) => data as ReportFlowListModel))
  }
  const stopServer = (isStopped: boolean) => {
    isThere = !isStopped
  }
  const keepBills = (kept: typeof bills) => {
    there = kept
  }
  return { ranking, calls, load, stopServer, keepBills }
}

test('four bills, then all that are there, then page by page; a small one takes no more than one call', async () => {
  const { ranking, calls, load, stopServer } = aRanking()
  await load()
  const shown = () => [all, self, ta].map((scope) => ranking.billsOf(expense, scope).length)
  expect([shown(), ranking.scopeFlowCount(expense, ta)]).toEqual([[4, 4, 0], 1])
  await ranking.loadMoreReportDetails(expense, self)
  expect([shown(), calls.length]).toEqual([[4, 50, 0], 1])
  stopServer(true)
  await ranking.loadMoreReportDetails(expense, self)
  expect(shown()).toEqual([4, 50, 0])
  stopServer(false)
  calls.length = 0
  await ranking.loadMoreReportDetails(expense, self)
  await ranking.loadMoreReportDetails(expense, ta)
  expect([shown(), calls.length]).toEqual([[4, 60, 1], 2])
  expect(ranking.billsOf(expense, self).at(-1)?.id).toBe(60)
  // After a change nothing closes under somebody's finger, and each open list takes one call.
  calls.length = 0
  await load()
  expect([shown(), calls.length]).toEqual([[4, 60, 1], 3])
})

test('a page that comes after a change is not shown', async () => {
  const { ranking, load } = aRanking()
  await load()
  await ranking.loadMoreReportDetails(expense, self)
  const more = ranking.loadMoreReportDetails(expense, self)
  await load()
  await more
  const ids = ranking.billsOf(expense, self).map(({ id }) => id)
  expect(ids).toEqual(bills.slice(0, ids.length).map(({ id }) => id))
})

test('an opened list that has become empty shows the next bill', async () => {
  const { ranking, load, keepBills } = aRanking()
  await load()
  await ranking.loadMoreReportDetails(expense, ta)
  keepBills([])
  await load()
  expect(ranking.billsOf(expense, ta)).toEqual([])
  keepBills(bills)
  await load()
  expect(ranking.billsOf(expense, ta)).toHaveLength(1)
})
