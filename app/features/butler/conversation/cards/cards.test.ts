import { beforeEach, expect, test, vi } from 'vitest'
import { ChatNotice, ChatSummaryData } from '../../../../../shared/records/chatCards'
import { appEventBus } from '../../../../core/AppEventBus'
import { type AppRouter, setAppRouter } from '../../../../core/router'
import { answerCalls } from '../../../../net/testing'
import { userStore } from '../../../account/UserStore'
import { MXIMMessageType } from '../../../chat/imTypes'
import { SwitchHomeTabEvent } from '../../../home/events'
import { ChatInputController } from '../ChatInputController'
import { openSummaryTip } from './ChatSummaryCard'
import { isChatFlowDeleted, openChatFlowEditor, readChatFlowGroups } from './chatFlows'
import { noticeChipColor, onNoticeChipTap } from './noticeChips'

type Message = Parameters<typeof readChatFlowGroups>[0]

const opened: unknown[] = []

beforeEach(() => {
  userStore().saveUserInfoJson({ id: 1 })
  opened.length = 0
  const open = async (location: string, extra?: unknown) => {
    opened.push(extra === undefined ? location : [location, extra])
  }
  setAppRouter({ push: open, go: open } as unknown as AppRouter)
})

const aCard = (msg_type: string, data: object) =>
  ({
    body: { type: MXIMMessageType.custom, extension: { msg_type, data: JSON.stringify(data) } },
  }) as unknown as Message

test.each([
  ['flow', 'expense', '记账成功'],
  ['flow', 'store', '存钱成功'],
  ['ocr', 'expense', '截图识别记账成功'],
])('a card of the kind %s shows its bills (%s) day by day under %s', (kind, flow_type, title) => {
  const flows = [
    { id: 1, datetime: '2026-12-30', flow_type },
    { id: 2, datetime: '2026-12-31', msg_status: 1, amount: 'much' },
    { id: 3, datetime: '2026-12-30' },
    'nothing',
  ]
  const groups = readChatFlowGroups(aCard(kind, { flows }))
  expect(groups.map(({ title, date, flows }) => [title, date, ...flows.map(({ id }) => id)])).toEqual([
    [title, '2026.12.30', 1, 3],
    ['', '2026.12.31', 2],
  ])
  expect(groups[1]?.flows.map((flow) => [isChatFlowDeleted(flow), flow.amount])).toEqual([[true, 0]])
  expect(readChatFlowGroups(aCard(kind, {}))).toEqual([])
})

test('the pencil opens the editor on the bill, and the plan of what was saved', async () => {
  const flows = [
    { id: 5, amount: 1250, flow_type: 'income', datetime: '2026-12-30', asset_id: 3 },
    { id: 6, flow_type: 'store', datetime: '2026-12-30', plan_id: 9 },
  ]
  for (const flow of readChatFlowGroups(aCard('flow', { flows }))[0]?.flows ?? [])
    await openChatFlowEditor(flow)
  expect(opened).toEqual([
    [
      '/bill',
      expect.objectContaining({ money: '12.50', type: '1', billID: '5', belongType: 2, linkedAccountId: 3 }),
    ],
    ['/home/save_detail', { planId: 9 }],
  ])
})

test.each([
  [{ route: '/bill/month' }, ['/bill/month', '2024-05-01'], []],
  [{ period: 'weekly' }, '/home', ['chart week 2024-05-01']],
  [{ period: 'quarter' }, '/home', ['chart month 2024-05-01']],
])('the line below a summary %o leads to %o', async (given, page, tabs) => {
  const switched: string[] = []
  appEventBus().subscribeEvent(
    SwitchHomeTabEvent,
    ({ tab, calenderType, dateText }) => switched.push(`${tab.name} ${calenderType?.name} ${dateText}`),
    'test',
  )
  const { summary } = ChatSummaryData.fromJson({ summary: { start_time: '2024-05-01', ...given } })
  await openSummaryTip(summary)
  expect([opened, switched]).toEqual([[page], tabs])
})

const settings = '/butler/butler_setting_page'

test.each([
  [{ start_chat: true, route: '/mine' }, ['keyboard']],
  [{ route: settings, char_id: 3, chat: 'x' }, ['closed', settings]],
  [
    { route: '/home/multiple?a=1', route_extra: { a: 1 } },
    ['closed', ['/home/multiple?a=1', { from: 'AI引导', a: 1 }]],
  ],
  [{ route: '/wish', route_extra: { a: 1 } }, ['closed', ['/wish', { a: 1 }]]],
  [{ chat: '花了多少？', update_char: true }, ['POST /api/keeper/chat']],
  [{ update_char: true }, ['PUT /api/keeper/character/set/0']],
  [{}, []],
])('a tap on the chip %o does one thing', async (given, done) => {
  const calls = answerCalls({ 'POST /api/keeper/chat': {}, 'PUT /api/keeper/character/set/0': {} })
  const input = new ChatInputController()
  vi.spyOn(input, 'showKeyboardForText').mockImplementation(() => void opened.push('keyboard'))
  vi.spyOn(input, 'hideChatKeyboard').mockImplementation(() => void opened.push('closed'))
  await onNoticeChipTap(ChatNotice.fromJson(given), input)
  expect([...opened, ...calls.map(({ method, path }) => `${method} ${path}`)]).toEqual(done)
})

test.each([
  ['#FBDE73', '', '#FBDE73', '#333333'],
  ['#80FBDE73', '#E8BC1B', '#FBDE7380', '#E8BC1B'],
  ['yellow', '', '#333333', 'white'],
])('a chip of the colours %j and %j can be read', (color, text_color, background, shown) => {
  expect(noticeChipColor({ color, text_color })).toEqual({ background, color: shown })
})
