import { expect, test, vi } from 'vitest'
import { host } from '../../../host/bridge'
import type { SdkMessage } from '../../../host/chatSdk'
import { MXIMStatus } from '../../chat/imTypes'
import { registerImListeners } from '../../chat/incoming'
import { mxim } from '../../chat/MXIM'
import { ImMessageList } from './ImMessageList'

const group = '7'

function message(id: number, changes: Partial<SdkMessage> = {}): SdkMessage {
  const of = {
    conversation: group,
    from: 'u_b',
    to: group,
    chatType: 'groupChat',
    status: 'success',
  } as const
  const body = { type: 'text', text: `${id}` } as const
  const read = { isRead: false, isOnline: true, attributes: {} }
  return { ...of, ...read, id: String(id), localId: String(id), at: id * 1000, body, ...changes }
}

test('a list that was opened before the sign-in fills with it, follows what happens, and empties at its end', async () => {
  const marked = vi.fn()
  host.provide('lifecycle', { watch: () => {}, current: () => 'resumed' })
  host.provide('chat_sdk', {
    loadMessages: ({ startId }: { startId: string }) => (startId ? [] : [message(1), message(2)]),
    fetchHistory: () => [],
    fetchProfiles: () => [],
    unreadCount: () => 0,
    updateMessage: () => {},
    markConversationRead: () => {},
    ackGroupRead: marked,
    logout: () => {},
  })
  mxim().ready.complete(true)
  registerImListeners()
  const list = new ImMessageList(group)
  const shown = () => list.messages.value.map(({ text }) => text)
  const tell = (event: string, argument: unknown) => host.call('chat_sdk', event, argument)
  list.initViewModel()
  await vi.waitFor(() => expect(list.history.value).not.toBe('loading'))
  expect(shown()).toEqual([])

  mxim().chatUser = { userId: 'u_a', nickname: '', avatarUrl: '' }
  mxim().onImStatusChanged(MXIMStatus.logined)
  await vi.waitFor(() => expect(shown()).toEqual(['2', '1']))
  await tell('messagesReceived', [message(3), message(4, { to: '8' }), message(5, { from: 'u_a' })])
  await vi.waitFor(() => expect([shown(), list.unseen.length]).toEqual([['5', '3', '2', '1'], 3]))
  for (let times = 0; times < 2; times += 1) list.markAsRead()
  expect(marked.mock.calls).toEqual([[{ id: '3', group }]])

  const draw = vi.fn()
  const end = list.messages.subscribe(draw)
  const many = Array.from({ length: 200 }, (_, index) => message(index + 6))
  await tell('messagesReceived', many)
  await vi.waitFor(() => expect(shown()).toHaveLength(204))
  expect(draw.mock.calls.length).toBeLessThan(20)
  end()
  await tell(
    'messagesRecalled',
    many.map((message) => ({ id: message.id, message })),
  )

  // Another window may have forgotten what this one still shows.
  mxim().forgetLoaded()
  await tell('messageContentChanged', message(2, { body: { type: 'text', text: 'else' } }))
  await tell('messagesRecalled', [{ id: '1', message: message(1) }])
  await vi.waitFor(() => expect(shown()).toEqual(['5', '3', 'else']))
  await mxim().logoutIm()
  expect(shown()).toEqual([])
  list.disposeViewModel()
})
