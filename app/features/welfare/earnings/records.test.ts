import { expect, test, vi } from 'vitest'
import { answerCalls } from '../../../net/testing'
import { CashPoolHistoryViewModel } from '../centre/CashPoolHistoryViewModel'
import { ActivityCommitRecord, activityRecordsIn } from './ActivityCommitRecord'
import { ActivityCommitRecordViewModel } from './ActivityCommitRecordViewModel'
import { EarningRecordsViewModel } from './EarningRecordsViewModel'
import { cashChange, coinChange, pointChange } from './earnings'
import { PointRecordsViewModel } from './PointRecordsViewModel'

test.each([
  [coinChange, [250, -250, 249, 0], ['+3金币', '-3金币', '+2金币', '+0金币']],
  [cashChange, [1205, -5, 0], ['+12.05元', '-0.05元', '+0.00元']],
  [pointChange, [0, -5], ['+0', '-5']],
])('%o writes %j as %j', (write, amounts, texts) => {
  expect(amounts.map(write)).toEqual(texts)
})

test.each([
  ['cash', '现金明细'],
  ['CASH', '金币明细'],
  [5, '金币明细'],
  [undefined, '金币明细'],
])('asked for "%s" the records open with %s', async (tabType, label) => {
  answerCalls({})
  const page = new EarningRecordsViewModel({ tabType })
  page.initViewModel()
  await vi.waitFor(() => expect(page.tab.value.label).toBe(label))
  page.disposeViewModel()
})

test.each([
  [{ title: '活动', status: 7, qr_code: 'a.png' }, '审核中', false],
  [{ name: '活动', status: 6, qr_code: 'a.png' }, '审核成功', true],
  [{ name: '活动', status: 1 }, '审核成功', false],
  [{ name: '活动', status: 2 }, '审核失败', true],
  [{ name: '活动', status: 9 }, '审核中', false],
  [{ name: '活动', status: '1', qr_code: 'a.png' }, '审核中', false],
])('the submission %j is shown as %s, with more to say: %s', (sent, label, hasMore) => {
  const page = new ActivityCommitRecordViewModel(activityRecordsIn({ dataList: [sent, 5] }))
  const [record = ActivityCommitRecord.fromJson({})] = page.records
  expect(page.records).toHaveLength(1)
  expect([record.name, record.status.label, !!page.actionOf(record)]).toEqual(['活动', label, hasMore])
})

test.each([
  ['/api/reward/earning/history', {}, () => new EarningRecordsViewModel({})],
  ['/api/point/records', [], () => new PointRecordsViewModel()],
  ['/api/reward/v2/cash/records', {}, () => new CashPoolHistoryViewModel()],
])('records that did not come from %s are not called none', async (path, none, open) => {
  vi.useFakeTimers()
  let answer: unknown = { code: -1, data: null, msg: '' }
  answerCalls({ [`GET ${path}`]: () => answer })
  const page = open()
  page.initViewModel()
  await vi.advanceTimersByTimeAsync(0)
  expect(page.loadState.value).toBe('error')
  answer = none
  await vi.advanceTimersByTimeAsync(2000)
  expect(page.loadState.value).toBe('done')
  page.disposeViewModel()
  vi.useRealTimers()
})
