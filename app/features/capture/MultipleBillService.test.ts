import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { BillAnalysisState } from '../../../shared/records/billChoices'
import { TMMessageBodyType } from '../../../shared/records/message'
import { BaseViewModel } from '../../core/BaseViewModel'
import { AppRouter, appRouter, setAppRouter } from '../../core/router'
import { connectivityService } from '../../host/ConnectivityService'
import { answerCalls } from '../../net/testing'
import { userStore } from '../account/UserStore'
import { imService } from '../chat/IMService'
import { multipleBillService } from './MultipleBillService'

const { nothing, doing, success, failed } = BillAnalysisState
const read = { status: 'success', list: [{ id: '1', amount: -1250 }] }
const lost = { code: -1, data: null, msg: '' }

beforeEach(() => {
  vi.useFakeTimers()
  userStore().saveUserInfoJson({ id: 1 })
  userStore().saveFriendInfoJson({ id: 2 })
})
afterEach(() => vi.useRealTimers())

/** Answers one after another; the last one again and again. */
function answer(...replies: object[]) {
  return answerCalls({ 'GET /api/flow_ocr': () => (replies.length > 1 ? replies.shift() : replies[0]) })
}

const seen = () => [multipleBillService().analysisState.value, multipleBillService().analysisRunning.value]

test.each([
  ['bills', [read], [success, false]],
  ['no bills', [{ status: 'success', list: [] }], [failed, false]],
  ['a picture that can’t be read', [{ status: 'fail' }], [failed, false]],
  ['nothing new', [read, { status: 'none' }], [success, false]],
  ['a refusal', [read, { code: 500, data: null, msg: '' }], [nothing, false]],
  [
    'screenshots that are gone while they are followed',
    [{ status: 'pending' }, { status: 'none' }],
    [nothing, false],
  ],
])('the server tells of %s', async (_, replies, expected) => {
  answer(...replies)
  multipleBillService()
  await vi.advanceTimersByTimeAsync(0)
  if (replies.length > 1) multipleBillService().refreshOcrJobs()
  await vi.advanceTimersByTimeAsync(0)
  expect(seen()).toEqual(expected)
})

test('what is being read is asked for after 3 seconds, then every 5, whatever gets lost, and once after the connection was away', async () => {
  const calls = answer({ status: 'pending' }, { status: 'pending' }, lost, read)
  multipleBillService()
  await vi.advanceTimersByTimeAsync(0)
  await vi.advanceTimersByTimeAsync(8000)
  expect([calls.length, ...seen()]).toEqual([3, doing, true])
  connectivityService().isOnline.value = false
  await vi.advanceTimersByTimeAsync(60_000)
  expect([calls.length, ...seen()]).toEqual([3, doing, true])
  connectivityService().isOnline.value = true
  await vi.advanceTimersByTimeAsync(60_000)
  expect([calls.length, ...seen()]).toEqual([4, success, true])
})

test('the result opens once, when the home page stands; whoever leaves it is told what is left by then', async () => {
  const viewModel = () => new (class extends BaseViewModel {})()
  setAppRouter(
    new AppRouter({
      loadPage: () => ({ viewModel, view: () => null }),
      redirect: () => null,
      onLoadFailed() {},
    }),
  )
  await appRouter().go('/home')
  const replies: ((reply: object) => void)[] = []
  answerCalls({ 'GET /api/flow_ocr': () => new Promise<object>((resolve) => replies.push(resolve)) })
  const service = multipleBillService()
  await service.openMultiBillResultPage('首页')
  const open = () => appRouter().getSnapshot().length
  expect(open()).toBe(1)
  void service.startNavigation()
  await vi.advanceTimersByTimeAsync(0)
  void service.openMultiBillResultPage('我的')
  await vi.advanceTimersByTimeAsync(0)
  expect([open(), service.resultPageClosed, ...seen()]).toEqual([2, false, nothing, true])
  service.refreshOcrJobs()
  await vi.advanceTimersByTimeAsync(0)
  appRouter().pop()
  await vi.advanceTimersByTimeAsync(0)
  const [last, ...old] = replies.toReversed()
  for (const tell of old) tell(read)
  await vi.advanceTimersByTimeAsync(0)
  expect([service.resultPageClosed, ...seen()]).toEqual([true, nothing, false])
  last?.(read)
  await vi.advanceTimersByTimeAsync(0)
  expect(seen()).toEqual([success, false])
})

test('without a partner nothing is asked; a partner who leaves takes the job along', async () => {
  const calls = answer({ status: 'pending' })
  multipleBillService()
  await vi.advanceTimersByTimeAsync(0)
  expect(seen()).toEqual([doing, true])
  const match = { type: TMMessageBodyType.match.number, data: { matched: false } }
  await imService().onCmdMessage(JSON.stringify(match))
  userStore().clearPartnerData()
  multipleBillService().refreshOcrJobs()
  await vi.advanceTimersByTimeAsync(60_000)
  expect([calls.length, ...seen()]).toEqual([1, nothing, false])
})
