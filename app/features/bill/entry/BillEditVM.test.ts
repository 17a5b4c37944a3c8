/*
 * Drives BillEditVM through its public methods, with the clock faked and the server played by a
 * table of routes, and checks both the requests that went out and the values the editor then
 * holds. Storage is shared by the editors of one test, so building a second editor stands for
 * opening the page anew or starting the app again. Keeping, taking up and loading all happen
 * asynchronously, which is why time has to be advanced between an action and the check that
 * depends on it. The setup before each test supplies two partners, one expense category and a
 * fixed moment.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { BillBelongType, BillFlowModel, BillTabType } from '../../../../shared/records/bill'
import { AppTypesConfig, BillCategoryModel } from '../../../../shared/records/category'
import { appRouter } from '../../../core/router'
import * as location from '../../../host/lastLocation'
import { openInWindows } from '../../../host/testing'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { CalculatorBtnType } from '../../../ui/keypad/CalculatorBtnType'
import * as picker from '../../../ui/pickers/SecondsDateTimeSelectDialog'
import * as toast from '../../../ui/toast'
import { userStore } from '../../account/UserStore'
import { storeSelectedAssetAccount } from '../../asset/latestAsset'
import { readAppTypesConfig, saveAppTypesConfig } from '../../category/categoryConfig'
import { imService } from '../../chat/IMService'
import { BillEditVM } from './BillEditVM'
import { billEditExtra, readBillEditArguments } from './billEditArguments'

/**
 * The three remarks matter: the test on suggestions adds a fourth and expects the last of these to
 * drop out.
 */
const food = {
  ...BillCategoryModel.fromJson({}),
  id: 1,
  name: '餐饮',
  icon: 'http://icons/food.svg',
  remarks: ['早饭', '午饭', '晚饭'],
}
const { save, again } = CalculatorBtnType

/**
 * The arguments pass through the page's own reader, so the tests also cover how raw values are
 * understood. The constructor has only started to take up kept input when this returns; a test
 * that needs the result must wait.
 */
function anEditor(extra?: Record<string, unknown>) {
  const editor = new BillEditVM(readBillEditArguments(extra))
  editor.initViewModel()
  return editor
}

/**
 * Questions such as the one for the daily word go out as GET and would shift the indices, so only
 * writes are counted.
 */
const changesOf = (calls: HttpRequest[]) => calls.filter(({ method }) => method !== 'GET')
/**
 * The async variant lets promises settle between the timers. Under fake timers, work that waits
 * for a timeout stands still until a test calls this.
 */
const aMomentLater = () => vi.advanceTimersByTimeAsync(600)

beforeEach(() => {
  vi.useFakeTimers()
  // Months count from zero, so 2 is March and the moment reads 2026-03-05 09:07.
  vi.setSystemTime(new Date(2026, 2, 5, 9, 7))
  // Own bills carry 11 and the partner's 22; the expected amount_user values rest on these two.
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
  // Today's friendly word has been said.
  userStore().billBubbleShows.countUp()
  // Has to be stored before an editor is built, because the editor reads the config while its
  // fields are initialised.
  saveAppTypesConfig(AppTypesConfig.fromJson({ types_v3: { expense: { active: [food] } } }))
})

test('a new bill is sent in cents, with owner, day and category', async () => {
  const calls = answerCalls({ 'POST /api/flows': {} })
  const editor = anEditor()
  // No category was given, so the key offers to go on with another bill.
  expect(editor.functionKey).toBe(again)
  editor.pickCategory(BillTabType.expense, food)
  editor.pickBelongType(BillBelongType.ta)
  // In floating point 19.99 * 100 is slightly below 1999, so cutting off the fraction instead of
  // rounding would send 1998.
  expect(await editor.saveBill(19.99)).toBe(true)
  expect(calls[0]?.body).toMatchObject({
    date: '2026-03-05',
    flow_time: '2026-03-05 09:07',
    amount: 1999,
    amount_user: 22,
    amount_type: '餐饮',
    flow_type: 'expense',
    id: null,
  })
})

test('what is missing is said, and nothing is sent', async () => {
  const calls = answerCalls({})
  const editor = anEditor()
  // The negative amount is refused here; the call below has a valid amount and fails on the
  // missing category alone.
  expect(await editor.saveBill(-0.01)).toBe(false)
  expect(await editor.saveBill(1)).toBe(false)
  expect(calls).toEqual([])
})

test('a failed save can be repeated without making a second bill; the next bill is another', async () => {
  const calls = answerCalls({
    'POST /api/flows': vi.fn().mockReturnValueOnce({ code: -1, data: null, msg: '' }).mockReturnValue({}),
  })
  // The two readings differ in latitude, and the repeated save must still go out under the same
  // ID.
  for (const lat of [31, 32]) vi.spyOn(location, 'lastLocationJson').mockReturnValueOnce({ lat, lng: 121 })
  const editor = anEditor()
  editor.pickCategory(BillTabType.expense, food)
  expect(await editor.saveBill(5)).toBe(false)
  // The 5 repeats the bill whose save has just failed, so it gives ids[1]; the 7 is a bill of its
  // own and gives ids[2].
  for (const key of [CalculatorBtnType.n_5, CalculatorBtnType.n_7]) {
    editor.pressKey(key)
    editor.pressKey(again)
    await aMomentLater()
    expect(editor.amountText.value).toBe('')
  }
  const ids = changesOf(calls).map((call) => call.headers['X-Request-ID'])
  expect(ids[0]).toBe(ids[1])
  expect(ids[2]).not.toBe(ids[0])
})

// The editors are not disposed of between the steps, as an app that ends has no chance to tidy up.
test('what was typed when the app ended stands there again, until it is saved or left; a failed save is no leaving', async () => {
  const lost = { code: -1, data: null, msg: '' }
  const calls = answerCalls({
    'POST /api/flows': vi.fn().mockReturnValueOnce(lost).mockReturnValue({}),
    'GET /api/flows/saved': { is_saved: false },
  })
  // Amount, remark, category and owner together show whether input was restored as a whole or not
  // at all.
  const typed = ({ amountText, request, belongType }: BillEditVM) => [
    amountText.value,
    request.value.remark,
    request.value.amount_type,
    belongType.value,
  ]
  const nothing = ['', null, '', BillBelongType.self]
  const editor = anEditor()
  editor.pickCategory(BillTabType.expense, food)
  editor.pickBelongType(BillBelongType.ta)
  for (const key of [CalculatorBtnType.n_4, CalculatorBtnType.n_5]) editor.pressKey(key)
  await aMomentLater()
  const before = typed(editor)
  expect(typed(anEditor({ money: '' }))).toEqual(nothing)
  // This editor takes up the 45, fails to save it and is then left. Because the save was tried,
  // going back must not drop the input.
  const offline = anEditor()
  await aMomentLater()
  expect(await offline.saveBill(45)).toBe(false)
  offline.onSystemBack()

  const next = anEditor()
  await aMomentLater()
  expect(typed(next)).toEqual(before)
  expect(await next.saveBill(45)).toBe(true)
  const [first, second] = changesOf(calls)
  // The two tries come from different editors, so the ID has to be stored along with the input for
  // the server to recognise the repetition.
  expect(first?.headers['X-Request-ID']).toBe(second?.headers['X-Request-ID'])
  expect(typed(anEditor())).toEqual(nothing)

  // Two ways to give up a bill that was never sent: emptying the amount, which leaves nothing
  // begun, and going back.
  for (const drop of ['clearAmountText', 'onSystemBack'] as const) {
    const last = anEditor()
    last.pressKey(CalculatorBtnType.n_4)
    await aMomentLater()
    last[drop]()
    await aMomentLater()
    expect(typed(anEditor())).toEqual(nothing)
  }
})

test('a bill whose answer got lost when the app ended isn’t replaced by the next one', async () => {
  // What the book holds, in cents, when the two later editors ask. First 100, which is not the
  // typed 25 yuan, so the input stays; then 2500, which is, so the input counts as saved and is
  // dropped.
  const bills = [100, 2500].map((amount) => ({ amount, amount_type: '餐饮', remark: '' }))
  const calls = answerCalls({
    'POST /api/flows': vi.fn().mockReturnValueOnce({ code: -1, data: null, msg: '' }).mockReturnValue({}),
    'GET /api/flows/saved': () => ({ is_saved: true, bill: bills.shift() }),
  })
  const editor = anEditor()
  editor.pickCategory(BillTabType.expense, food)
  for (const key of [CalculatorBtnType.n_2, CalculatorBtnType.n_5]) editor.pressKey(key)
  await aMomentLater()
  // The answer is a failure although the bill may have arrived, so the input is still kept
  // afterwards.
  await editor.saveBill(25)
  // The sum was corrected before the last try, and that the book doesn't have.
  const corrected = anEditor()
  await aMomentLater()
  expect(corrected.amountText.value).toBe('25')
  const next = anEditor()
  await aMomentLater()
  expect([next.amountText.value, next.request.value.amount_type]).toEqual(['', ''])
  next.pickCategory(BillTabType.expense, food)
  await next.saveBill(80)
  // The lost bill and the one of 80 yuan need different IDs, or the second would pass for a
  // repetition of the first.
  const ids = changesOf(calls).map((call) => call.headers['X-Request-ID'])
  expect(new Set(ids).size).toBe(2)
})

test('bills that are typed in several windows are all kept, and each is offered in one of them', async () => {
  openInWindows()
  answerCalls({ 'POST /api/flows': { code: -1, data: null, msg: '' } })
  const open = async () => {
    const editor = anEditor()
    await aMomentLater()
    return editor
  }
  // The save fails on purpose: input that was to be saved survives closing the page. The amount
  // passed is of no account, since the checks look at the typed text.
  const typeInVain = async (editor: BillEditVM, key: CalculatorBtnType) => {
    editor.pickCategory(BillTabType.expense, food)
    editor.pressKey(key)
    await aMomentLater()
    await editor.saveBill(1)
  }
  // Going back alone is not enough; disposing is what lets go of the place the editor holds, so
  // that another editor can claim it.
  const close = (editor: BillEditVM) => {
    editor.onSystemBack()
    editor.disposeViewModel()
  }
  // The elements are awaited one after the other, so each editor has settled before the next is
  // opened.
  const [untouched, first, second] = [await open(), await open(), await open()]
  await typeInVain(first, CalculatorBtnType.n_4)
  await typeInVain(second, CalculatorBtnType.n_7)
  close(first)
  const next = await open()
  // The untouched editor is still open and keeps its own place, so the new one gets what the first
  // left behind.
  expect(next.amountText.value).toBe('4')
  close(second)
  // A page that takes the place of another is made before that one goes.
  const replacing = open()
  // The replacing editor was built while this one still held the 4, and has only reached its wait.
  // It must get the 4 once it is let go here, not settle for another place.
  next.disposeViewModel()
  const last = [await replacing, await open(), await open()]
  // The 4 and the 7 are each held by one open editor, so the third starts empty.
  expect(last.map(({ amountText }) => amountText.value)).toEqual(['4', '7', ''])
  for (const editor of [untouched, ...last]) editor.disposeViewModel()
})

test('what was typed before a match ended is there after it, as one’s own and in a category of this book', async () => {
  answerCalls({})
  const editor = anEditor()
  editor.pickCategory(BillTabType.expense, food)
  editor.pickBelongType(BillBelongType.ta)
  editor.pressKey(CalculatorBtnType.n_4)
  await aMomentLater()
  // The kept owner was 22, who is no longer the partner, so the bill falls back to one's own and
  // does not go to 44.
  userStore().saveFriendInfoJson({ id: 44 })
  // The same name under another ID: looking for 1 finds nothing, and the name leads to 70.
  saveAppTypesConfig(AppTypesConfig.fromJson({ types_v3: { expense: { active: [{ ...food, id: 70 }] } } }))
  const { amountText, belongType, request } = anEditor()
  await aMomentLater()
  expect([amountText.value, belongType.value, request.value.amount_type_id]).toEqual([
    '4',
    BillBelongType.self,
    70,
  ])
})

test('a new bill is of the day on which it is begun', async () => {
  vi.useFakeTimers({ now: new Date('2026-12-30T22:00:00') })
  const [untouched, typed] = [anEditor(), anEditor()]
  typed.pressKey(CalculatorBtnType.n_4)
  // Ten hours from 22:00 lead to 08:00 on the 31st, past midnight once.
  await vi.advanceTimersByTimeAsync(10 * 3600 * 1000)
  // The untouched editor moves on to the new day; the one with an amount keeps the minute at which
  // it was opened.
  expect([untouched, typed].map(({ request }) => request.value.flow_time)).toEqual([
    expect.stringContaining('2026-12-31'),
    '2026-12-30 22:00',
  ])
  vi.useRealTimers()
})

test('an impatient second tap saves nothing more', async () => {
  const calls = answerCalls({ 'POST /api/flows': {} })
  const editor = anEditor({ icon: '餐饮', amountTypeId: 1, money: '3' })
  // The first key saves, the second finds nothing typed since, and the third closes the page
  // without sending.
  for (const key of [again, again, save]) {
    editor.pressKey(key)
    await aMomentLater()
  }
  expect(changesOf(calls)).toHaveLength(1)
})

test('a new bill is booked on the account of the last one, and so is the next; an old bill keeps what it has', async () => {
  const calls = answerCalls({ 'POST /api/flows': { asset_id: 7 } })
  // The remembered account is read when an editor is built, so it has to be stored first.
  storeSelectedAssetAccount(userStore(), { id: 7, name: '工资卡', icon: '', balance: 0, type_name: '' })
  const editor = anEditor()
  editor.pickCategory(BillTabType.expense, food)
  for (const key of [CalculatorBtnType.n_5, CalculatorBtnType.n_7]) {
    editor.pressKey(key)
    editor.pressKey(again)
    await aMomentLater()
  }
  // The second 7 shows that going on to the next bill leaves the account in place.
  expect(changesOf(calls).map(({ body }) => (body as { asset_id: number }).asset_id)).toEqual([7, 7])

  // Before the server has told which one was the last.
  await anEditor({ icon: '餐饮', linkedAccout: '零钱', linkedAccountId: 8 }).saveBill(1)
  // The account comes from the request that was saved, so an editor opened right afterwards
  // already has it.
  expect(anEditor().request.value).toMatchObject({ asset_id: 8, asset_name: '零钱' })
  // An existing bill without an account must not be given the remembered one merely by being
  // opened.
  expect(anEditor({ billID: '4711' }).request.value).toMatchObject({ asset_id: null, asset_name: '' })
})

test('whoever books on an account that was deleted elsewhere hears of it, once', async () => {
  const told = vi.spyOn(toast, 'showToast').mockClear()
  // The request names account 8 and the reply has none, which is how the editor learns of the
  // deletion.
  const calls = answerCalls({ 'POST /api/flows': { id: 1, asset_id: null, asset_name: '' } })
  const editor = anEditor({ icon: '餐饮', linkedAccout: '零钱', linkedAccountId: 8 })
  // Both saves use one editor. The first clears the account from its request, so the second sends
  // null and has nothing to tell.
  for (const _ of [1, 2]) await editor.saveBill(1)
  expect(changesOf(calls)).toMatchObject([{ body: { asset_id: 8 } }, { body: { asset_id: null } }])
  expect(told.mock.calls).toEqual([['所选资产账户已删除，未关联账户']])
  // The remembered account was cleared as well, otherwise the next editor would offer the deleted
  // one again.
  expect(anEditor().request.value.asset_id).toBeNull()
})

test('an edited bill is changed, and "再记" after it makes a new one', async () => {
  const calls = answerCalls({ 'PUT /api/flows/4711': {}, 'POST /api/flows': {} })
  const editor = anEditor({
    billID: '4711',
    money: '12.50',
    type: '1',
    time: '2024-3-5',
    amountType: '工资',
    belongType: 5,
  })
  // A belongType of 5 is neither 0 nor 1 and therefore means together, which is sent as an
  // amount_user of null.
  expect([editor.tabIndex.value, editor.belongType.value]).toEqual([1, BillBelongType.together])
  expect(editor.functionKey).toBe(CalculatorBtnType.clear)
  // Only the label depends on functionKey; the editor accepts this key whatever it shows.
  editor.pressKey(again)
  await aMomentLater()
  editor.pressKey(CalculatorBtnType.n_8)
  editor.pressKey(again)
  await aMomentLater()
  // The 12.50 goes to the existing bill as 1250, the 8 to a new one as 800. Day and kind carry
  // over, and 2024-3-5 has been padded to two digits.
  expect(changesOf(calls)).toMatchObject([
    { method: 'PUT', body: { date: '2024-03-05', amount: 1250, flow_type: 'income', amount_user: null } },
    { method: 'POST', body: { date: '2024-03-05', amount: 800, flow_type: 'income' } },
  ])
})

test('a bill whose amount is corrected stays what it was', async () => {
  const calls = answerCalls({ 'PUT /api/flows/7': {} })
  // These fields make the whole trip from record to page arguments to request. The owner 22
  // survives only by way of belongType, from which the request's amount_user is worked out again.
  const kept = {
    amount_type: '餐饮',
    amount_type_id: 1,
    amount_user: 22,
    flow_time: '2026-12-20 08:00',
    remark: '早饭',
    auto: true,
    asset_name: '零钱',
    asset_id: 3,
    images: ['https://a/b.png'],
  }
  const bill = BillFlowModel.fromJson({ ...kept, id: 7, flow_type: 'expense', datetime: '2026-12-20' })
  await anEditor(billEditExtra(bill)).saveBill(5)
  expect(changesOf(calls)[0]?.body).toMatchObject({ ...kept, amount: 500, date: '2026-12-20' })
})

test('a bill that both partners edit keeps what each of them has changed', async () => {
  const bill = BillFlowModel.fromJson({
    id: 7,
    amount: 1000,
    amount_user: 11,
    amount_type: '餐饮',
    amount_type_id: 1,
    remark: '午饭',
    datetime: '2026-03-05',
    flow_time: '2026-03-05 12:00',
  })
  // The route is a function, so each load sees whatever the variable holds at that time.
  let stored = bill
  const calls = answerCalls({ 'GET /api/flows/7': () => stored, 'PUT /api/flows/7': {} })
  const editor = anEditor(billEditExtra(bill))
  await aMomentLater()
  // One partner changes only the owner here; the line below has the other change amount, remark
  // and owner.
  editor.pickBelongType(BillBelongType.ta)
  stored = { ...bill, amount: 9900, remark: '晚饭', amount_user: null }
  // The chat message that a bill has changed makes the open editor load it again.
  await imService().onCmdMessage('{"type": 4, "data": {"flow_id": 7}}')
  await aMomentLater()
  expect([editor.amountText.value, editor.request.value.remark]).toEqual(['99.00', '晚饭'])
  // Both changed the owner, and the choice made in this editor wins over the loaded null.
  expect(editor.belongType.value).toBe(BillBelongType.ta)
  editor.pressKey(save)
  await aMomentLater()
  // Amount and remark equal the partner's version, so changed names only the field that was
  // altered here.
  const saved = { amount: 9900, amount_user: 22, remark: '晚饭', changed: ['amount_user'] }
  expect(changesOf(calls)[0]?.body).toMatchObject(saved)
  editor.disposeViewModel()
})

test('what is being typed stays while the bill is loaded anew, also when it is worth the same', async () => {
  const bill = BillFlowModel.fromJson({ id: 7, amount: 1250, datetime: '2026-03-05' })
  const calls = answerCalls({ 'GET /api/flows/7': bill })
  const editor = anEditor(billEditExtra(bill))
  const { plus, n_3 } = CalculatorBtnType
  // The text is now "12.50+", still worth 12.50 like the stored bill. Comparing values alone would
  // let the load put back "12.50" and lose the plus.
  editor.pressKey(plus)
  await aMomentLater()
  editor.pressKey(n_3)
  expect(editor.amountText.value).toBe('12.50+3')
  // The editor shows no comments, so none counts as read.
  expect(calls.map(({ query }) => query)).toMatchObject([{ glance: 1 }])
  editor.disposeViewModel()
})

test('a recognised bill goes back to where it came from, and nothing is sent', async () => {
  const calls = answerCalls({})
  const pop = vi.spyOn(appRouter(), 'popPageOf')
  // An ID is given, yet the bill isn't on the server: fromOCR keeps the editor from treating it as
  // an existing one.
  const editor = anEditor({ fromOCR: true, billID: 't1', money: '3', flowTime: '2026-01-02 03:04' })
  expect(editor.functionKey).toBe(CalculatorBtnType.clear)
  // The picker resolves without choosing a time, so the time handed back below is the original
  // one.
  const wheels = vi.spyOn(picker, 'openBillTimePicker').mockResolvedValue()
  await editor.pickTime()
  expect(wheels).toHaveBeenCalledWith(expect.anything(), '2026-01-02 03:04')
  editor.pressKey(save)
  // Seconds are hidden from the picker but kept in the bill, and 3 yuan go back as 300 cents.
  expect(pop).toHaveBeenCalledWith(
    editor,
    expect.objectContaining({ id: 't1', amount: 300, flow_time: '2026-01-02 03:04:00' }),
  )
  expect(calls).toEqual([])
})

test('the last remarks of a category are offered, the newest first', async () => {
  answerCalls({ 'POST /api/flows': {} })
  const editor = anEditor({ amountType: '餐饮', amountTypeId: 1, remark: '夜宵', money: '1' })
  // The remark that came with the bill is not offered yet; it is remembered only on saving.
  expect(editor.remarkSuggestions).toEqual(['早饭', '午饭', '晚饭'])
  editor.pressKey(again)
  await aMomentLater()
  expect(editor.remarkSuggestions).toEqual(['夜宵', '早饭', '午饭'])
  // The stored config must agree with the editor's own copy, or the next editor would offer the
  // old list.
  expect(readAppTypesConfig()?.types_v3.expense.active[0]?.remarks).toEqual(['夜宵', '早饭', '午饭'])
  // The chosen category is an expense, so under the income tab it has no remarks to offer.
  editor.tabIndex.value = 1
  expect(editor.remarkSuggestions).toEqual([])
})

const guidesOf = (extra?: Record<string, unknown>) => anEditor(extra).guides
/**
 * Later checks compare by identity, so this very object has to come through.
 */
const panel = { x: 0, y: 400, width: 375, height: 412 }

test('only the first task of all points out the panel, until a tap', () => {
  const task = { scene: 0 }
  expect([guidesOf().showFirstTaskGuide.value, guidesOf({}).showFirstTaskGuide.value]).toEqual([false, false])
  const guides = guidesOf(task)
  expect(guides.showFirstTaskGuide.value).toBe(true)
  guides.firstTaskTarget.acceptTargetRect(panel)
  expect(guides.firstTaskTarget.value).toBe(panel)
  guides.dismissFirstTaskGuide()
  // The layout may report its place again after the tap, and that must not bring the guide back.
  guides.firstTaskTarget.acceptTargetRect(panel)
  expect([guides.firstTaskTarget.value, guides.showFirstTaskGuide.value]).toEqual([null, false])
  // That the guide was seen is remembered beyond the one editor.
  expect(guidesOf(task).showFirstTaskGuide.value).toBe(false)
})

test('a friendly word is said once a day, after what a beginner has to know', async () => {
  const calls = answerCalls({ 'GET /api/flows/feedback': { content: '加油～' } })
  // One day after the count made in the setup, so a word is due again.
  vi.setSystemTime(new Date(2026, 2, 6))
  const guides = guidesOf({ scene: 0 })
  await aMomentLater()
  guides.firstTaskTarget.acceptTargetRect(panel)
  // The text has arrived, but it gets no target while the first guide is showing.
  expect([guides.feedbackText.value, guides.feedbackTarget.value]).toEqual(['加油～', null])
  // It hasn't been seen yet.
  anEditor()
  expect(calls).toHaveLength(2)
  guides.dismissFirstTaskGuide()
  // The place was reported before the dismissal and isn't reported again, so it must have been
  // remembered.
  expect(guides.feedbackTarget.value).toBe(panel)
  anEditor()
  // Now that the word has been shown it counts for this day, and a further editor doesn't ask.
  expect(calls).toHaveLength(2)
  vi.setSystemTime(new Date(2026, 2, 7))
  anEditor()
  expect(calls).toHaveLength(3)
})
