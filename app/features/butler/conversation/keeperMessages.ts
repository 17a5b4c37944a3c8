import { isJsonObject, type JsonObject } from '../../../../shared/json'
import { CustomMessageType, keeperNamePrefix } from '../../../../shared/records/chat'
import { type ImMessage, MXIMMessageType } from '../../chat/imTypes'

/** The butler's, also when an app has posted it under somebody's account. */
export const isKeeperMessage = ({ body }: ImMessage): boolean =>
  body.extension?.isKeeper === 'true' || body.sender.includes(keeperNamePrefix)

/** It stands on the side of whoever reads it. */
export const isOwnSideMessage = (message: ImMessage): boolean => message.sentByMe && !isKeeperMessage(message)

export function chatMessageKindOf(value: string): CustomMessageType {
  return CustomMessageType.members.find((kind) => kind.value === value) ?? CustomMessageType.unknown
}

/** None for a plain text. */
export function kindOfMessage({ body }: ImMessage): CustomMessageType | null {
  return body.type === MXIMMessageType.custom
    ? chatMessageKindOf(String(body.extension?.msg_type ?? ''))
    : null
}

/** What a card shows. Throws when nobody can read it. */
export function readChatCardData({ body }: ImMessage): JsonObject {
  const data = JSON.parse(String(body.extension?.data ?? '{}'))
  if (!isJsonObject(data)) throw new TypeError('the data of a card is no object')
  return data
}

/** What it says in words. */
export function textOfMessage({ body }: ImMessage): string {
  return body.type === MXIMMessageType.custom ? String(body.extension?.content ?? '') : (body.text ?? '')
}
