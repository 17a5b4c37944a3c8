import { type JsonObject, jsonMapOf } from '../json'
import { plainText, textForm } from '../textForm'

/** What a phone shows, and where a tap on it leads. */
export interface Push {
  title: string
  text: string
  /** A location of the app. */
  route: string
  extra?: object
}

/** As the phone gets it. It confirms the id, and may get it again until then. */
export interface SentPush extends Push {
  id: number
  /** ms since the epoch */
  at: number
}

/** Why the server ends a phone's connection for good: nobody is signed in by its token. */
export const signedOutCode = 4401

/** What the app gets of a push that was tapped. */
export class PushMessageModel {
  constructor(
    readonly route: string,
    readonly extra: JsonObject,
  ) {}

  toString(): string {
    return textForm('PushMessageModel', { route: this.route, extra: plainText(this.extra) })
  }
}

/** Throws when there is no route. */
export function parsePushPayload({ route, extra, extraMap }: JsonObject): PushMessageModel {
  if (typeof route !== 'string') throw new TypeError('the push has no route')
  const given = extra ?? extraMap
  return new PushMessageModel(route, jsonMapOf(given))
}
