import { expect, test } from 'vitest'
import {
  type ImMessageBody,
  MXIMMessageChatType,
  MXIMMessageStatus,
  MXIMMessageType,
} from '../../chat/imTypes'
import { cleanUnsupportedChars } from './cleanUnsupportedChars'
import { dedupeSortMessages, messageTimeLabel } from './ImMessageList'
import { joinLines } from './joinLines'
import { isKeeperMessage, isOwnSideMessage, kindOfMessage } from './keeperMessages'

const noon = new Date(2020, 4, 6, 12, 0).getTime()
const after = (minutes: number, seconds = 0) => noon + (minutes * 60 + seconds) * 1000

function aMessage(changes: Partial<ImMessageBody> = {}): ImMessageBody {
  return {
    id: '1',
    conversationId: '7',
    sender: 'u_1',
    receiver: '7',
    type: MXIMMessageType.text,
    chatType: MXIMMessageChatType.groupChat,
    source: {} as ImMessageBody['source'],
    time: noon,
    isOnline: true,
    status: MXIMMessageStatus.normal,
    senderProfile: null,
    extension: null,
    text: '早饭 12',
    ...changes,
  }
}

test('messages stand as they were written, also when the clock went back meanwhile', () => {
  const of = (id: string, time: number) => aMessage({ id, time, source: { id } as ImMessageBody['source'] })
  const shown = dedupeSortMessages([of('99', after(2)), of('101', noon), of('100', after(3))])
  expect(shown.map(({ id }) => id)).toEqual(['101', '100', '99'])
})

test('a list has each message once, the newest first, and neither commands nor what was taken back', () => {
  const shown = dedupeSortMessages([
    aMessage({ id: '1' }),
    aMessage({ id: '3', time: after(2) }),
    aMessage({ id: '2', time: after(1) }),
    aMessage({ id: '3', time: after(2), text: 'twice' }),
    aMessage({ id: '4', type: MXIMMessageType.cmd }),
    aMessage({ id: '5', status: MXIMMessageStatus.revoke }),
    aMessage({ id: '6', status: MXIMMessageStatus.undo }),
    aMessage({ id: '7', source: null }),
  ])
  expect(shown.map(({ id, text }) => `${id} ${text}`)).toEqual(['3 早饭 12', '2 早饭 12', '1 早饭 12'])
})

test.each([
  [after(5, 59), null],
  [after(6), '05-06 12:06'],
])('a message tells its time after a pause of more than five whole minutes', (time, label) => {
  expect(messageTimeLabel(aMessage({ time }), aMessage())).toBe(label)
  expect(messageTimeLabel(aMessage(), undefined)).toBe('05-06 12:00')
})

test.each([
  [{ sender: 'u_1', extension: { isKeeper: 'true' } }, true, false],
  [{ sender: 'keeper_7', extension: { isKeeper: 'false' } }, true, false],
  [{ sender: 'u_1', extension: { isKeeper: true } }, false, true],
  [{ sender: 'Keeper' }, false, true],
])('%o is the butler: %s, on the own side: %s', (changes, isKeeper, isOwn) => {
  const message = { body: aMessage(changes), sentByMe: true, avatarUrl: '' }
  expect([isKeeperMessage(message), isOwnSideMessage(message)]).toEqual([isKeeper, isOwn])
})

test('a kind that nobody knows is unknown; a text has none', () => {
  const kindOf = (changes: Partial<ImMessageBody>) =>
    kindOfMessage({ body: aMessage(changes), sentByMe: false, avatarUrl: '' })?.name
  const custom = (msg_type?: string) => kindOf({ type: MXIMMessageType.custom, extension: { msg_type } })
  expect([custom('plan'), custom('time'), custom(), kindOf({})]).toEqual([
    'savePlan',
    'unknown',
    'unknown',
    undefined,
  ])
})

test.each([
  ['a\u200bb', 'ab'],
  ['买菜\n32', '买菜32'],
  ['👨‍👩‍👧 25', ' 25'],
  ['🍜 25', '🍜 25'],
])('%j goes out as %j', (typed, cleaned) => {
  expect(cleanUnsupportedChars(typed)).toBe(cleaned)
})

test.each([
  ['买菜30\n2瓶牛奶18', '买菜30，2瓶牛奶18'],
  ['周日：\r\n超市 86，\r\n\r\n猫砂 45\n', '周日：超市 86，猫砂 45'],
  ['午饭25', '午饭25'],
])('%j is pasted as %j', (pasted, line) => {
  expect(joinLines(pasted)).toBe(line)
})
