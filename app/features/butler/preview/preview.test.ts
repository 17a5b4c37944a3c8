import { afterEach, expect, test, vi } from 'vitest'
import { FlowChatThreadModel, PromotionType } from '../../../../shared/records/promotion'
import { appRouter } from '../../../core/router'
import * as overlay from '../../../ui/overlay'
import * as keyboardInput from '../../../ui/sheets/KeyboardInputSheet'
import { openChatFlowEditor, readChatFlowGroups } from '../conversation/cards/chatFlows'
import { textOfMessage } from '../conversation/keeperMessages'
import { AutoBillDetailViewModel } from './AutoBillDetailViewModel'
import { buildKeeperChatMessage } from './previewMessages'

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test.each([
  [{}, 'comment', 0, null],
  [{ type: 'Chat', pre_msg: 'none', msg: 'none' }, 'comment', 0, []],
  [{ type: 'chat', pre_msg: [{}, 'no line'], msg: null }, 'chat', 1, null],
])('%j is a script of the kind %s', (json, type, lines, msg) => {
  const thread = FlowChatThreadModel.fromJson(json)
  expect([thread.type.value, thread.pre_msg.length, thread.msg]).toEqual([type, lines, msg])
})

test('each line of a script waits for the one before, and none comes to a page that has gone', async () => {
  vi.useFakeTimers()
  const pre_msg = [
    { content: 'a\\nb', duration: 2 },
    { content: 'c', duration: 3 },
    { content: 'd', duration: '9' },
    { content: 'e', duration: 1 },
  ]
  const page = new AutoBillDetailViewModel(FlowChatThreadModel.fromJson({ pre_msg }))
  page.initViewModel()
  const shown = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms)
    return page.messages.value.map(textOfMessage)
  }
  expect(await shown(1999)).toEqual([])
  expect(await shown(1)).toEqual(['a\nb'])
  expect(await shown(2999)).toEqual(['a\nb'])
  expect(await shown(2)).toEqual(['a\nb', 'c', 'd'])
  page.disposeViewModel()
  expect(await shown(1000)).toHaveLength(3)
})

test('the editor takes a scripted bill neither for a real one nor for a new one', () => {
  const push = vi.spyOn(appRouter(), 'push').mockResolvedValue(undefined)
  const { pre_msg } = FlowChatThreadModel.fromJson({
    pre_msg: [{ type: 'flow', flow: { id: 7, amount: 100 } }],
  })
  const [group] = pre_msg.flatMap((line) =>
    readChatFlowGroups(buildKeeperChatMessage(line, PromotionType.chat)),
  )
  for (const flow of group?.flows ?? []) void openChatFlowEditor(flow)
  expect(push.mock.calls).toEqual([['/bill', expect.objectContaining({ billID: String(2 ** 53 - 1) })]])
})

test.each([
  ['  ', []],
  ['早', ['早', '早安']],
])('"%s", written below the bills of a day, adds %j', async (text, added) => {
  vi.useFakeTimers()
  const sheet = vi.spyOn(keyboardInput, 'showKeyboardInputSheet').mockResolvedValue(undefined)
  const close = vi.spyOn(overlay, 'dismissOverlay')
  const msg = [{ input: { content: '早' }, reply: [{ content: '早安' }] }]
  const page = new AutoBillDetailViewModel(FlowChatThreadModel.fromJson({ msg }))
  await page.comment()
  sheet.mock.lastCall?.[0].onSubmit(text)
  await vi.advanceTimersByTimeAsync(10)
  expect(page.messages.value.map(textOfMessage)).toEqual(added)
  expect(close).toHaveBeenCalledTimes(added.length ? 1 : 0)
})
