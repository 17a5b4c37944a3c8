import { enumeration } from '../enumeration'
import { isJsonObject } from '../json'
import { formatPlaceholders } from '../placeholders'
import { type Field, lenient, record, type ValueOf } from '../record'
import { generateCompactUuid } from './message'

export const MQMsgType = enumeration('MQMsgType', { match: { number: 2, position: 2 } })

const typeNumber: Field<number> = {
  read: (json, key) => lenient.optionalInt.read(json, key) ?? -2,
  write: (value) => value,
}

/** What travels over the message queue to a user or a pair. */
export const MqMessage = record({ msg_type: typeNumber, msg_id: lenient.text, data: lenient.map })
export type MqMessage = ValueOf<typeof MqMessage>

export function parseMqMessage(text: string): MqMessage {
  const json: unknown = JSON.parse(text)
  if (!isJsonObject(json)) throw new TypeError('a queue message must be an object')
  return MqMessage.fromJson(json)
}

/** Tells the former partner that the partnership has ended. */
export function unbindNotice(): MqMessage {
  const data = { matched: false, avatar: null, gender: null, nickname: null }
  return { msg_type: MQMsgType.match.number, msg_id: generateCompactUuid(), data }
}

export function isUnbindNotice(text: string): boolean {
  try {
    const { msg_type, data } = parseMqMessage(text)
    return msg_type === MQMsgType.match.number && data.matched === false
  } catch {
    return false
  }
}

export const userMqTopic = (userId: number) => formatPlaceholders('tumo/%1', [userId])
/** The reason why the logs of somebody's phone are wanted. */
export const mqLogTopic = (userId: number) => formatPlaceholders('tumo/log/%1', [userId])
export const mqPairTopic = (pairId: number) => formatPlaceholders('tumo/pair/%1', [pairId])

/** By which the queue knows a user. */
export const mqUserName = (biz: string, userId: number) => `${biz}_${userId}`
