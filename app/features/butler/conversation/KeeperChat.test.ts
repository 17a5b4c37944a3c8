import { beforeEach, expect, test, vi } from 'vitest'
import * as location from '../../../host/lastLocation'
import { openInWindows } from '../../../host/testing'
import { answerCalls } from '../../../net/testing'
import type { ImMessageBody } from '../../chat/imTypes'
import { ChatInputController } from './ChatInputController'
import { sendKeeperChatMessage, TypedToKeeper } from './KeeperChat'

const lost = { code: -1, data: null, msg: '' }
const refused = { code: 400, data: null, msg: '小管家破壳后才能聊天哦~' }

let typed: TypedToKeeper
beforeEach(async () => {
  typed = new TypedToKeeper()
  await typed.ready
})

test('a text whose answer got lost goes out again as it was; after an answer it is another one', async () => {
  const replies = [lost, {}, lost, refused, {}]
  const calls = answerCalls({ 'POST /api/keeper/chat': () => replies.shift() })
  for (const lat of [1, 2, 3]) vi.spyOn(location, 'lastLocationJson').mockReturnValueOnce({ lat })
  const taken = []
  for (let times = 0; times < 5; times += 1) taken.push(await typed.send('买菜 32'))
  expect(taken).toEqual([false, true, false, false, true])
  expect(calls.map(({ body }) => (body as { lat: number }).lat)).toEqual([1, 1, 2, 2, 3])
  const attempts = calls.map(({ headers }) => headers['X-Request-ID'])
  expect(attempts[0]).toBe(attempts[1])
  expect(new Set(attempts).size).toBe(3)
})

test('a text whose answer got lost is another one once it stands in the chat', async () => {
  const calls = answerCalls({ 'POST /api/keeper/chat': lost })
  const messageOf = (call = calls.at(-1)) =>
    ({ extension: { local_id: call?.headers['X-Request-ID'] } }) as Partial<ImMessageBody> as ImMessageBody
  await typed.send('午饭25')
  const first = messageOf()
  expect([typed.arrivedIn([{ ...first, extension: null }]), typed.arrivedIn([first])]).toEqual(['', '午饭25'])
  typed.forgetUnanswered()
  await typed.send('午饭25')
  expect(typed.arrivedIn([first])).toBe('')
  expect(typed.arrivedIn([messageOf(), first])).toBe('午饭25')
})

test('what is typed on while a text goes out stays, as a text of its own', async () => {
  const input = new ChatInputController()
  input.type('午饭25')
  const type = async (text: string) => {
    input.type(text)
    return true
  }
  await input.submit(() => type('午饭25，打车18'))
  expect(input.text.value).toBe('打车18')
  await input.submit(() => type('买菜 32'))
  expect(input.text.value).toBe('买菜 32')
})

test('blanks are sent as they were typed, nothing isn’t', async () => {
  const calls = answerCalls({ 'POST /api/keeper/chat': {} })
  expect([await typed.send(''), await typed.send('  ')]).toEqual([false, true])
  expect(calls.map(({ body }) => body)).toEqual([{ message: '  ' }])
})

test('a question that is tapped leaves alone the text whose answer got lost, and is asked as often as it is tapped', async () => {
  const replies = [lost, lost, {}, {}]
  const calls = answerCalls({ 'POST /api/keeper/chat': () => replies.shift() })
  await typed.send('午饭25')
  for (let times = 0; times < 2; times += 1) await sendKeeperChatMessage('这个月花了多少')
  await typed.send('午饭25')
  const [first, tapped, tappedAgain, again] = calls.map(({ headers }) => headers['X-Request-ID'])
  expect(again).toBe(first)
  expect(new Set([first, tapped, tappedAgain]).size).toBe(3)
})

test('what is typed in one window stands in no other, and waits where it was sent in vain', async () => {
  openInWindows()
  const calls = answerCalls({ 'POST /api/keeper/chat': lost })
  const open = async () => {
    const typed = new TypedToKeeper()
    await typed.ready
    return typed
  }
  const [first, second] = [await open(), await open()]
  first.text.value = '午饭25'
  second.text.value = '咖啡18'
  for (const typed of [first, second, first]) await typed.send(typed.text.value)
  first.leave()
  const next = await open()
  expect([next.text.value, second.text.value]).toEqual(['午饭25', '咖啡18'])
  await next.send('午饭25')
  const [once, other, ...again] = calls.map(({ headers }) => headers['X-Request-ID'])
  expect(again).toEqual([once, once])
  expect(other).not.toBe(once)
})
