import { beforeEach, describe, expect, test, vi } from 'vitest'
import { BillFlowModel } from '../../../../shared/records/bill'
import { BillAnalysisState } from '../../../../shared/records/billChoices'
import { screenshotsAreGone } from '../../../../shared/records/capture'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { AppRouter, appRouter, setAppRouter } from '../../../core/router'
import { answerCalls } from '../../../net/testing'
import * as uploads from '../../../net/uploadFile'
import * as dialogs from '../../../ui/dialogs/CustomMessageDialog'
import * as album from '../../../ui/photos/album'
import * as toast from '../../../ui/toast'
import { userStore } from '../../account/UserStore'
import { multipleBillService } from '../MultipleBillService'
import { groupBillsByDay, toBillFlowRequest } from '../unsavedBills'
import { MultipleBillViewModel } from './MultipleBillViewModel'
import { OcrResultViewModel } from './OcrResultViewModel'
import { recognisedBill } from './recognisedBills'

const { nothing, doing, success, failed } = BillAnalysisState
const told = vi.spyOn(toast, 'showToast')
const picks = vi.spyOn(album, 'pickAlbumImages')
const lost = { code: -1, data: null, msg: '' }

beforeEach(() => {
  told.mockClear()
  userStore().saveUserInfoJson({ id: 1 })
})
const toasts = () => told.mock.calls.map(([text]) => text).filter(Boolean)

/** A page on the stack. */
async function opened<ViewModel extends BaseViewModel>(viewModel: ViewModel): Promise<ViewModel> {
  const page = (path: string) => ({
    viewModel: () => (path === '/home' ? new (class extends BaseViewModel {})() : viewModel),
    view: () => null,
  })
  setAppRouter(new AppRouter({ loadPage: page, redirect: () => null, onLoadFailed() {} }))
  await appRouter().go('/home')
  void appRouter().push('/home/multiple')
  await vi.waitFor(() => expect(appRouter().getSnapshot()).toHaveLength(2))
  return viewModel
}

describe('the upload page', () => {
  const image = (name: string, { size = 1000, width = 400, height = 800 } = {}) => {
    const file = new File([], name)
    Object.defineProperty(file, 'size', { value: size })
    return { file, width, height }
  }

  test('pictures that are too large or too long are left out, and one that fails stops no other', async () => {
    answerCalls({})
    vi.spyOn(uploads, 'uploadFile').mockImplementation(async ({ name }) =>
      name === 'broken'
        ? { success: false, url: null, error: 'no' }
        : { success: true, url: `http://pocket.test/files/${name}`, error: null },
    )
    const page = await opened(new MultipleBillViewModel())
    picks.mockResolvedValue([
      image('largest', { size: 10_485_760 }),
      image('larger', { size: 10_485_761 }),
      image('longest', { height: 1600 }),
      image('longer', { height: 1601 }),
      image('broken'),
      image('last'),
    ])
    await page.pickAndUploadBillScreenshots()
    expect(page.uploadedImageUrls.items.map((url) => url.split('/').at(-1))).toEqual([
      'largest',
      'longest',
      'last',
    ])
    expect(toasts()).toEqual([
      '图片大于10MB，请重试',
      '上传的截图太长啦，请重新上传~',
      '上传的截图失败，请稍后重试~',
    ])
    expect(multipleBillService().analysisState.value).toBe(failed)
  })

  test('the back key asks before uploaded pictures are lost', async () => {
    const asked = vi.spyOn(dialogs, 'showCustomMessageDialog').mockResolvedValueOnce(false)
    const page = await opened(new MultipleBillViewModel())
    page.uploadedImageUrls.addItem('http://pocket.test/files/1')
    appRouter().systemBack()
    await vi.waitFor(() => expect(asked).toHaveBeenCalledOnce())
    expect(appRouter().getSnapshot()).toHaveLength(2)
    page.removeScreenshot('http://pocket.test/files/1')
    appRouter().systemBack()
    expect(appRouter().getSnapshot()).toHaveLength(1)
  })

  test.each([
    [doing, 'pending', ['还有正在解析中的截图噢~'], []],
    [success, 'success', ['请先查看已有的结果~'], []],
    [failed, 'fail', [], ['GET /api/flow_ocr', 'DELETE /api/flow_ocr']],
    [nothing, 'none', [], ['GET /api/flow_ocr', 'POST /api/flow_ocr/v2']],
    // Another window has sent screenshots.
    [nothing, 'pending', ['还有正在解析中的截图噢~'], ['GET /api/flow_ocr']],
    [failed, 'pending', ['还有正在解析中的截图噢~'], ['GET /api/flow_ocr']],
  ])('"开始识别" while the job is %s here, %s there', async (state, status, texts, asked) => {
    const calls = answerCalls({
      'GET /api/flow_ocr': { status },
      'DELETE /api/flow_ocr': {},
      'POST /api/flow_ocr/v2': lost,
    })
    picks.mockResolvedValue([])
    const page = await opened(new MultipleBillViewModel())
    page.uploadedImageUrls.addItem('http://pocket.test/files/1')
    multipleBillService().analysisState.value = state
    await page.startScreenshotRecognition()
    expect([toasts(), calls.map(({ method, path }) => `${method} ${path}`)]).toEqual([texts, asked])
    // They wait for the next try.
    expect(page.uploadedImageUrls.length).toBe(1)
  })
})

describe('what was read', () => {
  const item = (id: string, changes = {}) => ({
    ...{ id, amount: -1250, datetime: '2026-05-03 09:12:00', name: '早餐', type: '餐饮' },
    ...{ amount_type_id: 1, amount_type_icon: '', in_book: false, maybe_in_book: '', doubt: '' },
    ...changes,
  })

  test('becomes bills of whoever sent it, by day, and is saved under the day where it stands', () => {
    const bills = [
      item('1', { name: '一二三四五六七八九十多', in_book: true }),
      item('2', { amount: 800, datetime: '2026-05-05 10:00:00' }),
      item('3', { amount: 0, datetime: 'some day' }),
    ].map((one) => recognisedBill(one, 7))
    expect(bills[0]).toMatchObject({ flow_type: 'expense', amount: 1250, remark: '一二三四五六七八九十' })
    expect(bills.map(({ isSelected }) => isSelected)).toEqual([false, true, true])
    expect(bills[1]).toMatchObject({ flow_type: 'income', amount: 800, amount_user: 7 })
    const days = groupBillsByDay(bills)
    expect(days.map(({ list }) => list?.map(({ tempId }) => tempId))).toEqual([['3'], ['2'], ['1']])
    expect(toBillFlowRequest(bills[2] ?? BillFlowModel.fromJson({}))).toMatchObject({ date: days[0]?.date })
    expect(toBillFlowRequest(bills[0] ?? BillFlowModel.fromJson({}))).toMatchObject({
      date: '2026-05-03',
      flow_time: '2026-05-03 09:12',
    })
  })

  test('is imported once at a time, and all tries are one', async () => {
    const answers = [new Promise((answer) => setTimeout(() => answer(lost), 50)), {}]
    const calls = answerCalls({
      'GET /api/flow_ocr': { status: 'success', list: [item('1'), item('2')] },
      'POST /api/flow_batch': () => answers.shift(),
    })
    const page = await opened(new OcrResultViewModel())
    await vi.waitFor(() => expect(page.resultState.value).toBe(success))
    await Promise.all([page.importRecognisedBills(), page.importRecognisedBills()])
    const [bill] = page.candidateBills
    if (bill) page.selectBill(bill, false)
    await page.importRecognisedBills()
    const imports = calls.filter(({ path }) => path === '/api/flow_batch')
    expect(imports.map(({ body }) => (body as { list: object[] }).list.length)).toEqual([2, 1])
    expect(new Set(imports.map(({ headers }) => headers['X-Request-ID'])).size).toBe(1)
    expect(appRouter().getSnapshot()).toHaveLength(1)
  })

  test.each([
    ['as it was found', false],
    ['after somebody has corrected it', true],
  ])('is saved by one window only, and closes in the other: %s', async (_, isCorrected) => {
    const gone = { code: screenshotsAreGone, data: null, msg: '这些账单已经处理过了' }
    const answers = [{}, gone]
    const calls = answerCalls({
      'GET /api/flow_ocr': { id: 7, status: 'success', list: [item('1'), item('2')] },
      'POST /api/flow_batch': () => answers.shift(),
    })
    const aWindow = async () => {
      const page = await opened(new OcrResultViewModel())
      await vi.waitFor(() => expect(page.resultState.value).toBe(success))
      return page
    }
    const first = await aWindow()
    const [bill] = first.candidateBills
    if (bill && isCorrected) first.selectBill(bill, false)
    const other = await aWindow()
    await first.importRecognisedBills()
    told.mockClear()
    await opened(other)
    await other.importRecognisedBills()
    expect([toasts(), appRouter().getSnapshot().length]).toEqual([['这些账单已经处理过了'], 1])
    const imports = calls.filter(({ path }) => path === '/api/flow_batch')
    expect(imports.map(({ body }) => (body as { job_id: number }).job_id)).toEqual(isCorrected ? [7] : [7, 7])
  })

  test('and has been typed by hand since isn’t picked when somebody comes back to it', async () => {
    const list = [item('1'), item('2', { doubt: '有退款' })]
    const later = [item('1', { maybe_in_book: '当天有同额账单' }), list[1]]
    const answers = [list, later]
    answerCalls({ 'GET /api/flow_ocr': () => ({ status: 'success', list: answers.shift() }) })
    const picked = async (page: OcrResultViewModel) => {
      await vi.waitFor(() => expect(page.resultState.value).toBe(success))
      return page.candidateBills.map(({ isSelected }) => isSelected)
    }
    const page = await opened(new OcrResultViewModel())
    expect(await picked(page)).toEqual([true, false])
    for (const bill of page.candidateBills) page.selectBill(bill, true)
    expect(await picked(await opened(new OcrResultViewModel()))).toEqual([false, true])
  })

  test('is given up only once the server has dropped it; a page without a result just closes', async () => {
    vi.spyOn(dialogs, 'showCustomMessageDialog').mockResolvedValue(true)
    const drops = [lost, {}]
    const results = [{ status: 'success', list: [item('1')] }, lost]
    answerCalls({
      'GET /api/flow_ocr': () => results.shift(),
      'DELETE /api/flow_ocr': () => drops.shift(),
    })
    const page = await opened(new OcrResultViewModel())
    await vi.waitFor(() => expect(page.resultState.value).toBe(success))
    await page.confirmLeaveResultPage()
    expect(appRouter().getSnapshot()).toHaveLength(2)
    await page.confirmLeaveResultPage()
    expect([appRouter().getSnapshot().length, drops.length]).toEqual([1, 0])

    const other = await opened(new OcrResultViewModel())
    await vi.waitFor(() => expect(other.resultState.value).toBe(failed))
    await other.confirmLeaveResultPage()
    expect(appRouter().getSnapshot()).toHaveLength(1)
  })
})
