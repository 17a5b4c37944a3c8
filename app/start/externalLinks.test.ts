import { beforeEach, expect, test, vi } from 'vitest'
import { AppTypesConfig } from '../../shared/records/category'
import { launchSourceService } from '../core/launchSource'
import { listenToLog } from '../core/log'
import { AppRouter, type RouteState, setAppRouter } from '../core/router'
import { registerService } from '../core/serviceRegistry'
import { userStore } from '../features/account/UserStore'
import { saveAppTypesConfig } from '../features/category/categoryConfig'
import { host } from '../host/bridge'
import { NetHostAdapter } from '../net/NetHostAdapter'
import { answerCalls } from '../net/testing'
import { isOverlayShowing, showOverlay } from '../ui/overlay'
import * as toast from '../ui/toast'
import { handleExternalLink } from './externalLinks'

let opened: [location: string, extra: unknown][]

beforeEach(() => {
  opened = []
  const redirect = ({ location, extra }: RouteState) => {
    opened.push([location, extra])
    return null
  }
  setAppRouter(new AppRouter({ loadPage: () => Promise.reject(), redirect, onLoadFailed: () => {} }))
  answerCalls({ 'GET /api/flows/7': { id: 7, datetime: '2026-12-05' }, 'POST /api/auto/log': {} })
  userStore().saveUserInfoJson({ id: 1 })
  userStore().saveFriendInfoJson({ id: 2 })
  saveAppTypesConfig(AppTypesConfig.fromJson({ types_v3: { expense: { active: [food] } } }))
})

async function open(link: string) {
  launchSourceService().homeIsOpen()
  await handleExternalLink(link)
  return opened
}

const bill = (extra: object) => ['/bill', extra]

const food = { id: 31, name: '餐饮', icon: 'food.svg' }

test.each<[string, unknown]>([
  [
    'autosave?money=12.5&type=1&amountTypeId=3&belongType=both&billID=5&remark=%E5%8D%88%E9%A5%AD&images=x',
    bill({ money: '12.5', type: '1', amountTypeId: 3, remark: '午饭', auto: true }),
  ],
  [
    'autosave?amountType=%E9%A4%90%E9%A5%AE&amountTypeId=1',
    bill({ amountType: '餐饮', amountTypeId: food.id, amountTypeIcon: food.icon, auto: true }),
  ],
  ['autosave?money=1e3', bill({ auto: true })],
  ['autosave?money=0.001', bill({ auto: true })],
  ['autosave?money=9999999999', bill({ auto: true })],
  [
    'bill_detail?id=7',
    [
      '/bill/select_transaction_details?id=7&date=2026-12-05',
      expect.objectContaining({ date: '2026-12-05', source: '推送通知', isAutoShowKeyboard: false }),
    ],
  ],
  ['bill_detail?id=-3', undefined],
  ['bill_detail?id=8', undefined],
  [
    'AppWidget?typeId=3&typeName=%E9%A4%90%E9%A5%AE&flowType=expense',
    bill({ amountTypeId: food.id, amountType: '餐饮', amountTypeIcon: food.icon, type: '0' }),
  ],
  [
    'appwidget?typeId=0&typeName=a&flowType=expense&widgetId=9&size=small',
    ['/mine/appwidget/me', { widgetId: '9', size: 'small' }],
  ],
  ['appwidget?typeId=3&typeName=a&flowType=store', bill({ amountTypeId: 3, amountType: 'a', type: '-1' })],
  ['appwidget?typeId=x&typeName=a&flowType=expense&widgetId=9&size=small', undefined],
  ['appwidget?typeId=3&typeName=a&widgetId=9&size=small', undefined],
  ['home?tab=3', ['/home', undefined]],
  ['home?tab=9', undefined],
  ['unheard?id=1', undefined],
])('fenmo://%s', async (link, page) => {
  expect((await open(`fenmo://${link}`))[0]).toEqual(page)
})

test('a sheet that lay open does not cover the page that opens; a question that wants an answer stays', async () => {
  void showOverlay('a sheet', { tag: 'sheet' })
  void showOverlay('a question', { tag: 'question', maskDismiss: false })
  for (const link of ['fenmo://', 'fenmo://bill_detail?id=x']) await open(link)
  expect(isOverlayShowing('sheet')).toBe(true)
  await open('fenmo://bill_detail?id=7')
  expect(['sheet', 'question'].map(isOverlayShowing)).toEqual([false, true])
})

test('whoever follows a link to a bill that is gone hears so', async () => {
  const told = vi.spyOn(toast, 'showToast')
  answerCalls({ 'GET /api/flows/7': { code: 404, msg: '' } })
  expect(await open('fenmo://bill_detail?id=7')).toEqual([])
  expect(told).toHaveBeenCalledExactlyOnceWith('账单不存在!')
})

test('without an answer the person hears of the bill that was asked for, not of what is only reported', async () => {
  const handleSessionError = vi.fn()
  const adapter = { handleSessionError, bearerToken: () => '' }
  registerService(NetHostAdapter, () => adapter as unknown as NetHostAdapter)
  const noAnswer = { code: -1, msg: 'no answer' }
  answerCalls({ 'GET /api/flows/7': noAnswer, 'POST /api/auto/log': noAnswer })
  expect(await open('fenmo://bill_detail?id=7')).toEqual([])
  expect(handleSessionError).toHaveBeenLastCalledWith(expect.objectContaining(noAnswer), true)
  await open('fenmo://autosave?content=77+l')
  await vi.waitFor(() => expect(handleSessionError).toHaveBeenCalledTimes(2))
  expect(handleSessionError).toHaveBeenLastCalledWith(expect.objectContaining(noAnswer), false)
})

test('what a shortcut has recognised is logged as a person reads it', async () => {
  const lines: string[] = []
  const endLog = listenToLog(({ message }) => lines.push(message))
  await open('fenmo://autosave?content=77+l')
  await vi.waitFor(() => expect(lines).toContain('上报原始自动记账识别结果: true, 内容：￥'))
  endLog()
})

test('links wait for the home page and need a signed-in person with a partner', async () => {
  const early = handleExternalLink('fenmo://autosave')
  await new Promise((done) => setTimeout(done, 150))
  expect(opened).toEqual([])
  userStore().clearPartnerData()
  launchSourceService().homeIsOpen()
  await early
  expect(opened).toEqual([['/home/match_with_friend', { from: '外部跳转' }]])
  userStore().saveUserInfoJson({})
  expect(await open('fenmo://autosave')).toHaveLength(1)
})

test.each([
  ['content://mail/1/%E8%B4%A6%E5%8D%95.csv', '账单.csv'],
  ['content://mail/..%2F..%2Fapp%2Fkeys', 'keys'],
  ['content://mail/..%2F..', 'file'],
])('the shared file %s gets a folder of its own', async (link, name) => {
  const write = vi.fn()
  host.provide('content_resolver', { getFileData: () => 'YQ==' })
  host.provide('files', { write })
  const [page] = await open(link)
  const filePath = expect.stringMatching(new RegExp(`^/tmp/[0-9a-f]{32}/${name}$`))
  expect(page).toEqual(['/import', { filePath }])
  expect(write).toHaveBeenCalledWith({ path: filePath, content: expect.any(Blob) })
})
