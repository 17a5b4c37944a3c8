import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { BillAnalysisState } from '../../../../shared/records/billChoices'
import { appEventBus } from '../../../core/AppEventBus'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { AppRouter, appRouter, setAppRouter } from '../../../core/router'
import { answerCalls } from '../../../net/testing'
import { isOverlayShowing } from '../../../ui/overlay'
import { userStore } from '../../account/UserStore'
import { OcrEvent, RePullEvent } from '../events'
import { multipleBillService } from '../MultipleBillService'
import { showMultipleBillAnalysisDialog } from './MultipleBillAnalysisDialog'
import {
  abandonFailedRecognition,
  analysisDialogTag,
  putAwayBanner,
  retryAfterFailure,
  reuploadFromBanner,
} from './recognitionActions'

const { nothing, doing, success, failed } = BillAnalysisState
const resultPage = '/home/multiple/multiple_result'
let pulls = 0

beforeEach(async () => {
  vi.useFakeTimers()
  const viewModel = () => new (class extends BaseViewModel {})()
  setAppRouter(
    new AppRouter({
      loadPage: () => ({ viewModel, view: () => null }),
      redirect: () => null,
      onLoadFailed() {},
    }),
  )
  await appRouter().go('/home')
  void multipleBillService().startNavigation()
  pulls = 0
  appEventBus().subscribeEvent(RePullEvent, () => (pulls += 1), 'test')
})
afterEach(() => vi.useRealTimers())

const pages = () =>
  appRouter()
    .getSnapshot()
    .map(({ state }) => state.path)
const settle = (ms = 0) => vi.advanceTimersByTimeAsync(ms)

test('bills that have been read take the dialog’s place, also when it opens too late for them', async () => {
  const { analysisState } = multipleBillService()
  void showMultipleBillAnalysisDialog({ freshJob: true })
  expect([analysisState.value, isOverlayShowing(analysisDialogTag)]).toEqual([doing, true])
  analysisState.value = success
  await settle()
  expect([pages(), isOverlayShowing(analysisDialogTag)]).toEqual([['/home', resultPage], false])
  appRouter().pop()
  await settle()
  analysisState.value = success
  void showMultipleBillAnalysisDialog()
  await settle()
  expect([pages(), isOverlayShowing(analysisDialogTag)]).toEqual([['/home', resultPage], false])
})

test.each([
  ['on the upload page', '/home/multiple', 0],
  ['over another page', '/asset', 1000],
])('%s “再次上传” leads to a chooser on the upload page, once', async (_, page, wait) => {
  answerCalls({ 'DELETE /api/flow_ocr': {} })
  void appRouter().push(page)
  void showMultipleBillAnalysisDialog()
  multipleBillService().analysisState.value = failed
  await retryAfterFailure()
  await settle(wait)
  expect([pages(), pulls, isOverlayShowing(analysisDialogTag)]).toEqual([
    ['/home', '/home/multiple'],
    1,
    false,
  ])
  expect(multipleBillService().analysisState.value).toBe(nothing)
})

test('“重新上传” keeps the pictures of an upload page that is open', async () => {
  answerCalls({ 'DELETE /api/flow_ocr': {} })
  void appRouter().push('/home/multiple', { from: '首页' })
  void appRouter().push('/asset')
  await settle()
  const [, uploadPage] = appRouter().getSnapshot()
  multipleBillService().analysisState.value = failed
  await reuploadFromBanner()
  await settle(1000)
  expect([appRouter().top, pages().length, pulls]).toEqual([uploadPage, 2, 1])
})

test('bills whose banner is put away still wait; the banner stays away until something new happens', async () => {
  userStore().saveUserInfoJson({ id: 1 })
  userStore().saveFriendInfoJson({ id: 2 })
  let status = 'success'
  answerCalls({ 'GET /api/flow_ocr': () => ({ status, list: [{ id: '1', amount: -1250 }] }) })
  const news: boolean[] = []
  appEventBus().subscribeEvent(OcrEvent, ({ refreshed }) => news.push(refreshed), 'test')
  const service = multipleBillService()
  const { analysisState, isBannerPutAway } = service
  service.refreshOcrJobs()
  await settle()
  putAwayBanner()
  service.refreshOcrJobs()
  await settle()
  expect([analysisState.value, isBannerPutAway.value, news]).toEqual([success, true, [true]])
  status = 'pending'
  service.refreshOcrJobs()
  await settle()
  expect([analysisState.value, isBannerPutAway.value]).toEqual([doing, false])
})

test('a failed run stays while the server can’t drop it, and goes with whoever leaves it', async () => {
  answerCalls({ 'DELETE /api/flow_ocr': { code: 500, data: null, msg: '' } })
  void showMultipleBillAnalysisDialog()
  multipleBillService().analysisState.value = failed
  await retryAfterFailure()
  expect([multipleBillService().analysisState.value, isOverlayShowing(analysisDialogTag)]).toEqual([
    failed,
    true,
  ])
  abandonFailedRecognition()
  expect([multipleBillService().analysisState.value, isOverlayShowing(analysisDialogTag)]).toEqual([
    nothing,
    false,
  ])
})
