import { enumeration, type MemberOf } from '../enumeration'
import { isJsonObject, type JsonObject, readJsonInt, readJsonMap } from '../json'
import { lenient, type RecordType, record, type ValueOf } from '../record'

export const TMMessageBodyType = enumeration('TMMessageBodyType', {
  unknown: { number: -1 },
  state: { number: 1 },
  match: { number: 2 },
  saveChange: { number: 3 },
  billState: { number: 4 },
  pickButler: { number: 5 },
  butlerBubble: { number: 6 },
  aiState: { number: 7 },
  butlerChange: { number: 8 },
  sendIMCustomMessage: { number: 9 },
  butlerRedDotState: { number: 10 },
  appConfigChange: { number: 11 },
  wish: { number: 12 },
  journalChange: { number: 13 },
  autoMatch: { number: 14 },
  vaultChange: { number: 15 },
  notification: { number: 16 },
  kingdom: { number: 17 },
})
export type TMMessageBodyType = MemberOf<typeof TMMessageBodyType>

export function tmMessageBodyTypeOf(number: number): TMMessageBodyType {
  return TMMessageBodyType.members.find((type) => type.number === number) ?? TMMessageBodyType.unknown
}

export const MatchMessageBody = record({ matched: lenient.flag })
export const BillStateMessageBody = record({ flow_id: lenient.int })
export const VaultChangeMessageBody = record({
  user_id: lenient.int,
  vault_id: lenient.int,
  /** What the person is told; empty for most changes. */
  msg: lenient.text,
})
export const AiStateMessageBody = record({ status: lenient.int })
const EmptyMessageBody = record({})

interface Bodies {
  match: ValueOf<typeof MatchMessageBody>
  billState: ValueOf<typeof BillStateMessageBody>
  vaultChange: ValueOf<typeof VaultChangeMessageBody>
  aiState: ValueOf<typeof AiStateMessageBody>
}
const bodies: { [Name in keyof Bodies]: RecordType<Bodies[Name]> } = {
  match: MatchMessageBody,
  billState: BillStateMessageBody,
  vaultChange: VaultChangeMessageBody,
  aiState: AiStateMessageBody,
}

function bodyRecordOf(type: TMMessageBodyType): RecordType<object> {
  return type.name in bodies ? (bodies[type.name as keyof Bodies] as RecordType<object>) : EmptyMessageBody
}

/** What the server tells a running app: something changed elsewhere. */
export class TMMessage {
  private constructor(
    readonly type: TMMessageBodyType,
    readonly body: object,
    /** The whole object as received: some kinds carry what their handler needs at its top level. */
    readonly raw: JsonObject,
    readonly msgId: string,
  ) {}

  static fromJson(raw: JsonObject): TMMessage {
    const type = tmMessageBodyTypeOf(readJsonInt(raw, 'type'))
    const id = raw.msg_id ?? generateCompactUuid()
    if (typeof id !== 'string') throw new TypeError('"msg_id" is not a text')
    return new TMMessage(type, bodyRecordOf(type).fromJson(readJsonMap(raw, 'data')), raw, id)
  }

  /** The body when the message is of that kind, else nothing. */
  bodyOf<Name extends keyof Bodies>(name: Name): Bodies[Name] | null {
    return this.type.name === name ? (this.body as Bodies[Name]) : null
  }

  /** The envelope of the message queue, where the body travels as a text of its own. */
  toJsonText(): string {
    const data = JSON.stringify(bodyRecordOf(this.type).toJson(this.body))
    return JSON.stringify({ msg_type: this.type.number, data, msg_id: generateCompactUuid() })
  }

  toString(): string {
    return `TMMessage(type: ${this.type}, body: ${JSON.stringify(this.body)}, msgId: ${this.msgId})`
  }
}

export function parseTMMessage(text: string): TMMessage {
  const json: unknown = JSON.parse(text)
  if (!isJsonObject(json)) throw new TypeError('a command message must be an object')
  return TMMessage.fromJson(json)
}

/** 32 lower-case hexadecimal characters. */
export function generateCompactUuid(): string {
  return crypto.randomUUID().replaceAll('-', '')
}
