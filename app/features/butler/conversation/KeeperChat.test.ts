import { expect, test } from 'vitest'
import { answerCalls } from '../../../net/testing'
import { forgetUnansweredText, sendKeeperChatMessage, sendKeeperChatText } from './KeeperChat'

const lost = { code: -1, data: null, msg: '' }
const refused = { code: 400, data: null, msg: '小管家破壳后才能聊天哦~' }

test('a text whose answer got lost goes out again as it was; typed anew it is another one', async () => {
  const replies = [lost, {}, lost, {}, refused, {}]
  const calls = answerCalls({ 'POST /api/keeper/chat': () => replies.shift() })
  const send = (lat: number) => sendKeeperChatMessage('买菜 32', { lat })
  expect([await send(1), await send(2), await send(3)]).toEqual([false, true, false])
  forgetUnansweredText()
  expect([await send(4), await send(5), await send(6)]).toEqual([true, false, true])
  expect(calls.map(({ body }) => (body as { lat: number }).lat)).toEqual([1, 1, 3, 4, 5, 6])
  const attempts = calls.map(({ headers }) => headers['X-Request-ID'])
  expect(attempts[0]).toBe(attempts[1])
  expect(new Set(attempts).size).toBe(5)
})

test('blanks are sent as they were typed, nothing isn’t', async () => {
  const calls = answerCalls({ 'POST /api/keeper/chat': {} })
  expect([await sendKeeperChatText(''), await sendKeeperChatText('  ')]).toEqual([false, true])
  expect(calls.map(({ body }) => body)).toEqual([{ message: '  ' }])
})

test('a question that is tapped leaves alone the text whose answer got lost', async () => {
  const replies = [lost, {}, {}]
  const calls = answerCalls({ 'POST /api/keeper/chat': () => replies.shift() })
  await sendKeeperChatText('午饭25')
  await sendKeeperChatMessage('这个月花了多少')
  await sendKeeperChatText('午饭25')
  const [first, tapped, again] = calls.map(({ headers }) => headers['X-Request-ID'])
  expect(again).toBe(first)
  expect(tapped).not.toBe(first)
})
