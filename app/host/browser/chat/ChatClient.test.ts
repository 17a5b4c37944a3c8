import { expect, test, vi } from 'vitest'
import type { ChatLine, SentChatMessage } from '../../../../shared/records/chat'
import { completer } from '../../../core/completer'
import { setBuildSettings } from '../../../core/manifest'
import { host } from '../../bridge'
import type { SdkMessage } from '../../chatSdk'
import { ChatClient } from './ChatClient'

const card: SentChatMessage = {
  ...{ id: 11, number: 11, group: '7', from: 'u_a', at: 0 },
  body: { type: 'custom', params: { data: '待存' } },
  attributes: { local_id: 'x1' },
}

test.each([
  ['after its answer', true],
  ['before its answer', false],
])(
  'a message that this window has sent and that comes back %s follows what it shows',
  async (_case, isAnswered) => {
    // iPhones have it since iOS 17.4 only.
    vi.spyOn(AbortSignal, 'any').mockImplementation(() => {
      throw new TypeError('AbortSignal.any is not a function')
    })
    setBuildSettings({ origin: 'http://pocket.test', debug: true })
    vi.stubGlobal('window', new EventTarget())
    vi.stubGlobal('document', new EventTarget())
    // A phone without room for its own copy.
    vi.stubGlobal('indexedDB', {
      open() {
        const opening = { error: new Error('full'), onerror: () => {} }
        queueMicrotask(() => opening.onerror())
        return opening
      },
    })
    const { readable, writable } = new TransformStream<Uint8Array>()
    const stream = writable.getWriter()
    const comes = (line: ChatLine) => void stream.write(new TextEncoder().encode(`${JSON.stringify(line)}\n`))
    const answer = completer<void>()
    vi.stubGlobal('fetch', async (address: string) => {
      if (address.includes('/live')) return new Response(readable)
      await answer.promise
      return Response.json({ code: 200, data: card.id })
    })
    const told: [event: string, argument: unknown][] = []
    host.handle('chat_sdk', (event, argument) => told.push([event, argument]))
    const client = new ChatClient()
    comes({ chatFrom: 10, isLost: false })
    comes({ newest: 1, time: '' })
    await client.login('u_a', 'a')

    const sending = client.sendMessage({
      ...{ id: null, localId: 'x1', conversation: '7', from: 'u_a', to: '7', at: 0, chatType: 'groupChat' },
      ...{ status: 'create', isRead: true, isOnline: true, attributes: {} },
      body: { type: 'custom', event: '', params: { data: '待存' } },
    } satisfies SdkMessage)
    if (isAnswered) {
      answer.complete()
      await sending
    }
    comes({ messages: [card], isMissed: false })
    comes({
      messages: [{ ...card, number: 12, body: { type: 'custom', params: { data: '已存' } } }],
      isMissed: false,
    })
    const changed = { id: '11', body: { params: { data: '已存' } } }
    await vi.waitFor(() => expect(told.at(-1)).toMatchObject(['messageContentChanged', changed]))
    answer.complete()
    await sending
    const names = told.map(([event]) => event)
    expect(names.filter((name) => name === 'sendSucceeded')).toHaveLength(1)
    expect(names).not.toContain('messagesReceived')

    comes({ chatFrom: 20, isLost: true })
    await vi.waitFor(() => expect(told.at(-1)?.[0]).toBe('historyCleared'))
    await client.logout().catch(() => {})
    vi.unstubAllGlobals()
  },
)
