import { beforeEach, expect, test, vi } from 'vitest'
import { completer } from '../../core/completer'
import { host } from '../../host/bridge'
import type { HistoryPage, SdkMessage } from '../../host/chatSdk'
import { clearAllChatHistory, loadLocalMessages, loadMessages } from './conversations'
import type { ImMessageBody } from './imTypes'
import { registerImListeners } from './incoming'
import { conversationKey, mxim } from './MXIM'

const group = '7'

function message(id: number, changes: Partial<SdkMessage> = {}): SdkMessage {
  return {
    id: String(id),
    localId: String(id),
    conversation: group,
    from: 'u_b',
    to: group,
    at: id * 1000,
    chatType: 'groupChat',
    status: 'success',
    isRead: true,
    isOnline: false,
    attributes: {},
    body: { type: 'text', text: `${id}` },
    ...changes,
  }
}
const before = (all: SdkMessage[], { startId, count }: HistoryPage) =>
  all.filter(({ id }) => !startId || Number(id) < Number(startId)).slice(-count)
const range = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => message(from + index))
const idsOf = (messages: ImMessageBody[]) => messages.map(({ id }) => Number(id))

/** What the phone has, what only the server has, and how many of its pages fail. */
const kept = { here: [] as SdkMessage[], there: [] as SdkMessage[], failures: 0 }

beforeEach(() => {
  Object.assign(kept, { here: range(41, 70), there: range(1, 70), failures: 0 })
  host.provide('lifecycle', { watch: () => {}, current: () => 'resumed' })
  host.provide('chat_sdk', {
    loadMessages: (page: HistoryPage) => before(kept.here, page),
    fetchHistory(page: HistoryPage) {
      kept.failures -= 1
      if (kept.failures >= 0) throw new Error('no answer')
      return before(kept.there, page)
    },
    fetchProfiles: () => [],
    unreadCount: () => 0,
    updateMessage: () => {},
  })
  mxim().ready.complete(true)
  mxim().chatUser = { userId: 'u_a', nickname: '', avatarUrl: '' }
})

test.each([
  [['1234567', 'u_abc'], '1234567'],
  [['u_b', 'u_a'], 'u_a_u_b'],
  [['12', '34'], '34'],
])('the messages of %o are kept under %s', ([first = '', second = ''], key) => {
  expect(conversationKey(first, second)).toBe(key)
})

test('first what the phone has, then pages of the server, until there are no more', async () => {
  expect(idsOf(await loadLocalMessages(group))).toEqual(idsOf(range(41, 70).map(body)).reverse())
  expect((await loadMessages(group)).length).toBe(70)
  kept.there.unshift(message(0))
  expect((await loadMessages(group)).length).toBe(70)
})

test('when a page of the server fails, what the phone gave is there, and the next pull goes on', async () => {
  kept.failures = 1
  expect((await loadMessages(group)).length).toBe(30)
  expect((await loadMessages(group)).length).toBe(70)
})

test('a message comes once; a changed card and a recall reach the lists that show it', async () => {
  registerImListeners()
  const told: string[] = []
  mxim().addListener({
    onNewMessage: ({ id }) => told.push(`new ${id}`),
    onMessageUpdated: (id, { text }) => told.push(`${id} is ${text}`),
    onMessageStatus: (id, status) => told.push(`${id} ${status.name}`),
  })
  await loadLocalMessages(group)
  const tell = (event: string, argument: unknown) => host.call('chat_sdk', event, argument)
  await tell('messagesReceived', [message(71), message(71), message(72, { body: { type: 'image' } })])
  await tell('messageContentChanged', message(71, { body: { type: 'text', text: 'else' } }))
  await tell('messagesRecalled', [{ id: '70', message: message(70) }])
  expect(told).toEqual(['new 71', '71 is else', '70 revoke'])
  expect(idsOf(await loadLocalMessages(group))).toEqual([
    71,
    ...range(41, 70)
      .map(({ id }) => Number(id))
      .reverse(),
  ])
})

const body = ({ id }: SdkMessage) => ({ id }) as ImMessageBody

test('the chat of a partnership that ended while the app was closed goes as soon as the phone has it', async () => {
  const deleteAllMessages = vi.fn()
  host.provide('chat_sdk', { deleteAllMessages })
  const ready = completer<boolean>()
  Object.assign(mxim(), { ready })
  const isCleared = clearAllChatHistory()
  await new Promise((settled) => setTimeout(settled))
  expect(deleteAllMessages).not.toHaveBeenCalled()
  ready.complete(true)
  expect([await isCleared, deleteAllMessages.mock.calls]).toEqual([true, [[{}]]])
})
