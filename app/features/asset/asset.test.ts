import type { ReactElement } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { AssetAccountModel, AssetDetailModel } from '../../../shared/records/asset'
import { appEventBus } from '../../core/AppEventBus'
import type { HttpRequest } from '../../net/HttpClient'
import { answerCalls } from '../../net/testing'
import { dismissOverlay, overlayService } from '../../ui/overlay'
import { numberKeyboardTag } from '../../ui/sheets/NumberKeyboardDialog'
import { logout } from '../account/logout'
import { userStore } from '../account/UserStore'
import { BillChangeEvent } from '../bill/events'
import { showAccountPickerDialog } from './AccountPickerDialog'
import { assetAccountsController } from './AssetAccountsController'
import { AssetDetailVM, assetFlowToBill } from './AssetDetailVM'
import { AssetEditVM } from './AssetEditVM'
import { AssetListVM } from './AssetListVM'
import { AssetTransferVM } from './AssetTransferVM'

const anAccount = (id: number | null, name = '工资卡') =>
  AssetAccountModel.fromJson({ id, name, balance: 100, type_name: '工商银行' })
const listOf = (...names: string[]) => ({
  net_assets: 100,
  list: names.map((name, index) => anAccount(index + 1, name)),
})
const aMomentLater = () => vi.advanceTimersByTimeAsync(600)

/** What the open dialog was given. */
function dialog<Props>(tag: string): Props {
  const entry = overlayService()
    .getSnapshot()
    .findLast((one) => one.tag === tag)
  if (!entry) throw new Error(`no dialog "${tag}"`)
  return (entry.view as ReactElement<Props>).props
}

beforeEach(() => {
  vi.useFakeTimers()
  userStore().saveUserInfoJson({ id: 11 })
})

test.each([
  ['12-3', '9'],
  ['-', ''],
  ['-12.5', '-12.50'],
])('a keypad that is closed with "%s" leaves "%s"', async (typed, left) => {
  answerCalls({})
  const editor = new AssetEditVM(anAccount(1), '')
  editor.typeBalance()
  dialog<{ onChange(text: string): void }>(numberKeyboardTag).onChange(typed)
  dismissOverlay(numberKeyboardTag)
  await aMomentLater()
  expect(editor.balanceText.value).toBe(left)
})

test('a picker that is closed without a tap changes nothing; a second tap clears the choice', async () => {
  answerCalls({ 'GET /api/assets': listOf('工资卡') })
  assetAccountsController()
  await aMomentLater()
  const onPick = vi.fn()
  const pick = async (currentAccountId: number, taps: number) => {
    void showAccountPickerDialog({ onPick, currentAccountId })
    const { onTap } = dialog<{ onTap(account: AssetAccountModel): void }>('account_dialog')
    for (let count = 0; count < taps; count += 1) onTap(anAccount(1))
    dismissOverlay('account_dialog')
    await aMomentLater()
  }
  // The partner's account is in no list of one's own.
  await pick(99, 0)
  expect(onPick).not.toHaveBeenCalled()
  await pick(99, 1)
  expect(onPick).toHaveBeenLastCalledWith(expect.objectContaining({ id: 1 }))
  await pick(1, 1)
  expect(onPick).toHaveBeenLastCalledWith(null)
})

test('the accounts follow the bills until somebody signs out; the next person finds only own ones', async () => {
  let reply: unknown = listOf('甲')
  answerCalls({ 'GET /api/assets': () => reply })
  const names = () => assetAccountsController().accounts.items.map(({ name }) => name)
  names()
  await aMomentLater()
  reply = listOf('甲', '乙')
  appEventBus().fireEvent(new BillChangeEvent())
  await aMomentLater()
  expect(names()).toEqual(['甲', '乙'])

  let answerLate = (_list: unknown) => {}
  reply = new Promise((done) => (answerLate = done))
  appEventBus().fireEvent(new BillChangeEvent())
  logout('主动退出')
  reply = { code: 500, data: null, msg: '' }
  expect(names()).toEqual([])
  answerLate(listOf('甲'))
  await aMomentLater()
  expect(names()).toEqual([])
})

test('accounts stay where they were dragged only when the server has taken it', async () => {
  answerCalls({
    'GET /api/assets': listOf('甲', '乙'),
    'PUT /api/asset/sort': { code: 400, data: null, msg: '' },
  })
  const page = new AssetListVM()
  await aMomentLater()
  const names = () => page.accounts.items.map(({ name }) => name)
  void page.moveAssetAccount(1, 0)
  expect(names()).toEqual(['乙', '甲'])
  await aMomentLater()
  expect(names()).toEqual(['甲', '乙'])
})

test('a month that does not come leaves the one that is shown', async () => {
  const calls = answerCalls({
    'GET /api/asset': ({ query }: HttpRequest) =>
      query.month === 3
        ? { code: 500, data: null, msg: '' }
        : { asset: anAccount(1), list: [{ expense: 7, list: [] }] },
  })
  const detail = new AssetDetailVM(anAccount(1))
  detail.initViewModel()
  await aMomentLater()
  const shown = detail.month.value
  await detail.applyAssetMonth({ year: 2020, month: 3 })
  expect([detail.month.value, detail.monthExpense]).toEqual([shown, 7])
  appEventBus().fireEvent(new BillChangeEvent())
  await aMomentLater()
  expect(calls.filter(({ path }) => path === '/api/asset').at(-1)?.query).toMatchObject(shown)
  detail.disposeViewModel()
})

test('a transfer has one name until it is booked', async () => {
  const calls = answerCalls({ 'POST /api/asset/transfer': { code: -1, data: null, msg: '' } })
  const transfer = new AssetTransferVM(anAccount(1))
  transfer.applyTransferAccountPick(anAccount(1), false)
  expect(transfer.toAccount.value.name).toBeNull()
  transfer.applyTransferAccountPick(anAccount(2), false)
  transfer.amountText.value = '0.001'
  await transfer.submitAssetTransfer()
  expect(calls).toEqual([])
  transfer.amountText.value = '-19.99'
  transfer.feeText.value = '0'
  for (const _ of [1, 2]) await transfer.submitAssetTransfer()
  expect(calls.map(({ body }) => body)).toEqual([1, 2].map(() => expect.objectContaining({ amount: -1999 })))
  expect(calls[0]?.body).not.toHaveProperty('transfer_fee')
  expect(calls[0]?.headers['X-Request-ID']).toBe(calls[1]?.headers['X-Request-ID'])
})

test('every entry of a history is listed like a bill, and an unknown kind makes it unreadable', () => {
  const read = (entry: object) =>
    AssetDetailModel.fromJson({ list: [{ list: [entry] }] }).list?.[0]?.list?.[0]
  const shown = (entry: object) => {
    const item = read(entry)
    return item && assetFlowToBill(item)
  }
  expect(shown({ type: 'flow', flow: { id: 1, amount_type: '餐饮' } })).toMatchObject({ amount_type: '餐饮' })
  expect(shown({ type: 'record', record: { id: 2, amount: -3, from: 5, to: 2 } })).toMatchObject({
    ...{ id: 2, amount: -3, amount_type: '余额调整', flow_type: 'record' },
    ...{ from: 5, to: 2 },
  })
  expect(shown({ type: 'transfer', transfer: { id: 3, remark: null } })).toMatchObject({
    amount_type: '资产转账',
    flow_type: 'transfer',
  })
  expect(() => read({ type: 'gift' })).toThrow()
})
