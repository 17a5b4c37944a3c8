import { expect, test, vi } from 'vitest'
import { IMService } from './IMService'

test('every handler hears a message in turn, also after one that fails', async () => {
  const hub = new IMService()
  const heard: string[] = []
  hub.addMessageHandler(async () => {
    await Promise.resolve()
    heard.push('first')
  }, 'first')
  hub.addMessageHandler(() => {
    throw new Error('broken')
  }, 'broken')
  const endLast = hub.addMessageHandler((message) => heard.push(message.type.name), 'last')
  await hub.onCmdMessage('{"type": 4}')
  await hub.onCmdMessage('no JSON')
  expect(heard).toEqual(['first', 'billState'])
  endLast()
  await hub.onCmdMessage('{"type": 4}')
  expect(heard).toEqual(['first', 'billState', 'first'])
})

test('a newer handler takes the name, and the end of the older one leaves it alone, even when both are the same', async () => {
  const hub = new IMService()
  const [older, newer] = [vi.fn(), vi.fn()]
  const endOlder = hub.addMessageHandler(older, 'page')
  hub.addMessageHandler(newer, 'page')
  endOlder()
  await hub.onCmdMessage('{"type": 2}')
  expect([older.mock.calls.length, newer.mock.calls.length]).toEqual([0, 1])

  const endNewer = hub.addMessageHandler(newer, 'page')
  endNewer()
  await hub.onCmdMessage('{"type": 2}')
  expect(newer).toHaveBeenCalledTimes(2)
})
