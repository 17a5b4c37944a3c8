import type { JsonObject } from '../../../shared/json'
import { readJsonInt } from '../../../shared/json'
import { textForm } from '../../../shared/textForm'

/** A signed-in account, as the server answers a sign-in and as the phone keeps it. */
export class MXAuthInfo {
  private constructor(
    readonly Token: string,
    readonly Avatar: string,
    readonly IsNew: boolean,
    readonly ID: number,
    readonly Nickname: string,
    readonly CreatedAt: unknown,
    /** The label of the way in which the person signed in. */
    readonly Channel: unknown,
  ) {}

  static fromJson(json: JsonObject): MXAuthInfo {
    const { Token, Avatar, IsNew, Nickname, CreatedAt = null, Channel = '' } = json
    const isComplete =
      [Token, Avatar, Nickname].every((text) => typeof text === 'string') && typeof IsNew === 'boolean'
    if (!isComplete)
      throw new TypeError('an account without token, avatar, nickname or the mark of a new one')
    const id = readJsonInt(json, 'ID') || readJsonInt(json, 'Id')
    return new MXAuthInfo(
      Token as string,
      Avatar as string,
      IsNew as boolean,
      id,
      Nickname as string,
      CreatedAt,
      Channel,
    )
  }

  withChannel(channel: string): MXAuthInfo {
    return MXAuthInfo.fromJson({ ...(this as object), Channel: channel })
  }

  equals(other: MXAuthInfo): boolean {
    return JSON.stringify(this) === JSON.stringify(other)
  }

  /** For logs: never the token. */
  toString(): string {
    const { Avatar: avatar, IsNew: isNew, ID: id, Nickname: nickName, CreatedAt: createdAt } = this
    return textForm('MXAuthInfo', { avatar, isNew, id, nickName, createdAt, channel: this.Channel })
  }
}
