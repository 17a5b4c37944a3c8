import { beforeEach, expect, test, vi } from 'vitest'
import * as analytics from '../../../core/analytics'
import { host } from '../../../host/bridge'
import { answerCalls } from '../../../net/testing'
import * as dialogs from '../../../ui/dialogs/CustomMessageDialog'
import * as toast from '../../../ui/toast'
import { userStore } from '../../account/UserStore'
import { mxim } from '../../chat/MXIM'
import { butlerService } from '../ButlerService'
import { reportChat } from '../conversation/reportChat'
import { ButlerChatSettingsViewModel, truncatePersonaText } from './ButlerChatSettingsViewModel'

const happened: unknown[] = []

beforeEach(() => {
  happened.length = 0
  userStore().saveUserInfoJson({ id: 1, group_id: '7' })
  vi.spyOn(toast, 'showToast').mockImplementation((text) => void happened.push(text))
  const note = (name: string, parameters?: object) => void happened.push([name, parameters])
  vi.spyOn(analytics, 'trackEvent').mockImplementation(note)
  vi.spyOn(analytics, 'trackCmgoEvent').mockImplementation(note)
  return () => vi.restoreAllMocks()
})

test('a switch changes with the server, and only then', async () => {
  const butler = { keeper_name: '团子', reply: true, chatter: false }
  const answers: Record<string, unknown> = { 'GET /api/keeper': () => ({ ...butler }) }
  const calls = answerCalls(answers)
  await butlerService().fetchButlerState()
  const page = new ButlerChatSettingsViewModel()
  const shown = () => [page.butler.value.reply, page.butler.value.chatter]
  answers['PUT /api/keeper'] = { code: 500, data: null, msg: '' }
  await page.toggleButlerReply()
  expect([shown(), happened]).toEqual([[true, false], []])
  answers['PUT /api/keeper'] = ({ body }: { body: object }) => Object.assign(butler, body) && {}
  await page.toggleButlerReply()
  await page.toggleButlerChatter()
  expect(shown()).toEqual([false, true])
  expect(happened).toEqual([
    ['AI.Message.Switch.CK', { 点击后状态: '关' }],
    ['AI_set_chatterbox_ck', { status: '打开' }],
  ])
  expect(calls.filter(({ method }) => method === 'PUT').map(({ body }) => body)).toEqual([
    { reply: false },
    { reply: false },
    { chatter: true },
  ])
})

test('a success shows only when the chat was cleared, and a report names the chat that it is about', async () => {
  const newest = { id: '12', conversation: '7', from: 'u_b', to: '7', body: { type: 'text', text: '' } }
  let isReachable = false
  host.provide('chat_sdk', {
    loadMessages: () => [{ ...newest, chatType: 'groupChat', status: 'success', attributes: {} }],
    fetchHistory: () => [],
    deleteAllMessages(of: object) {
      if (!isReachable) throw new Error('not reachable')
      happened.push(of)
    },
  })
  mxim().ready.complete(true)
  mxim().chatUser = { userId: 'u_a', nickname: '', avatarUrl: '' }
  await reportChat()
  const page = new ButlerChatSettingsViewModel()
  for (isReachable of [false, true]) {
    vi.spyOn(dialogs, 'showCustomMessageDialog').mockResolvedValue(true)
    await page.confirmClearChatHistory()
  }
  expect(happened).toEqual([
    '举报成功',
    ['AI_chat_report', { group_id: '7', message_id: '12' }],
    '清除失败，请稍后再试',
    { group: '7' },
    '清除成功',
  ])
})

test('a long persona ends after 55 characters', () => {
  expect([55, 56].map((count) => truncatePersonaText('👨‍👩‍👧'.repeat(count)))).toEqual([
    '👨‍👩‍👧'.repeat(55),
    `${'👨‍👩‍👧'.repeat(55)}...`,
  ])
})
