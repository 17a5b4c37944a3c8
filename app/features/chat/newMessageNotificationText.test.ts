import { expect, test } from 'vitest'
import { newMessageNotificationText } from './newMessageNotificationText'

const unknown = '您有一条新消息'

test.each([
  [{ text: '在吗' }, '在吗'],
  [{ text: '' }, unknown],
  [{ extension: { content: '今日总结' } }, '今日总结'],
  [{ extension: { content: '' } }, unknown],
  [{ extension: { content: 5 } }, unknown],
  [{}, unknown],
])('of the message %o the phone shows %s', (message, shown) => {
  expect(newMessageNotificationText(message)).toBe(shown)
})
