import { beforeEach, expect, test, vi } from 'vitest'
import { formatDate } from '../../../../shared/dates'
import { host } from '../../../host/bridge'
import { fileShareChannelName } from '../../../host/shareFiles'
import { netClientManager } from '../../../net/NetClientManager'
import { answerCalls } from '../../../net/testing'
import * as toast from '../../../ui/toast'
import { ExportHomeViewModel } from './ExportHomeViewModel'

const csv = { 'content-type': 'text/csv; charset=utf-8' }
const bills = '\ufeff时间,备注\r\n2026-12-05 09:07,早饭\r\n'

const written: string[] = []
const share = vi.fn()
const showToast = vi.spyOn(toast, 'showToast')

beforeEach(() => {
  vi.clearAllMocks()
  written.length = 0
  host.provide('files', { write: ({ path }: { path: string }) => void written.push(path) })
  host.provide(fileShareChannelName, { share })
})

function serve(content: string, headers: Record<string, string>): void {
  answerCalls({})
  const { transport: _, ...config } = netClientManager().clientForBizType('')
  netClientManager().initNetClient({
    ...config,
    transport: async (request) => ({
      request,
      status: 200,
      statusText: '',
      headers,
      data: new Blob([content]),
    }),
  })
}

test.each([
  ['2026-03-15', '2026-02-15'],
  ['2026-01-15', '2025-12-15'],
  ['2026-03-31', '2026-03-03'],
])('on %s the range begins on %s', (today, start) => {
  vi.useFakeTimers({ now: new Date(`${today}T12:00:00`) })
  const page = new ExportHomeViewModel()
  expect([page.startDate.value, page.endDate.value].map((day) => formatDate(day))).toEqual([start, today])
  vi.useRealTimers()
})

test.each([
  [
    'a file with bills',
    bills,
    { ...csv, 'content-disposition': 'attachment; filename="../a.csv"' },
    '/export/a.csv',
    null,
  ],
  ['a file without bills', '\ufeff时间,备注\r\n', csv, /^\/export\/.*\.csv$/, '所选日期范围无可导出数据'],
  ['a refusal', '{"code":400}', { 'content-type': 'application/json' }, null, '导出失败~'],
])('%s', async (_, content, headers, path, problem) => {
  serve(content, headers)
  await new ExportHomeViewModel().exportAndShareBills(null)
  expect(written).toEqual(path ? [expect.stringMatching(path)] : [])
  expect(showToast.mock.calls).toEqual(problem ? [[problem]] : [])
  expect(share).toHaveBeenCalledTimes(problem ? 0 : 1)
})

test('a share sheet that does not open is told', async () => {
  serve(bills, csv)
  share.mockRejectedValueOnce(new Error('no sheet'))
  await new ExportHomeViewModel().exportAndShareBills(null)
  expect(showToast).toHaveBeenCalledWith('导出失败~')
})
