import { enumeration, type MemberOf } from '../../shared/enumeration'
import { isJsonObject } from '../../shared/json'
import { getLogger } from '../core/log'
import { lookupService, PackageModule } from '../core/serviceRegistry'
import { single } from '../core/single'
import { host } from './bridge'

/** What can be shared. The phone knows each kind by its position. */
export const MXShareType = enumeration('MXShareType', { text: {}, image: {}, web: {}, wxMini: {} })
export type MXShareType = MemberOf<typeof MXShareType>

/** How sharing ends, in the order of the phone's numbers. */
export const MXShareResultCode = enumeration('MXShareResultCode', {
  ok: {},
  notInstall: {},
  paramsErr: {},
  notSupoort: {},
  unKnow: {},
})
export type MXShareResultCode = MemberOf<typeof MXShareResultCode>

export interface ShareMessage {
  type: MXShareType
  text?: string
  title?: string
  description?: string
  image?: string
  images?: string[]
  imageData?: Uint8Array
  thumb?: string
  thumbData?: Uint8Array
  webUrl?: string
  wxMiniID?: string
  wxMiniPath?: string
  isMiniTest?: boolean
}

export class ShareResult {
  constructor(
    readonly code: MXShareResultCode,
    readonly msg: string | null = null,
  ) {}

  get isSuccess(): boolean {
    return this.code === MXShareResultCode.ok
  }

  toString(): string {
    return `code:${this.code.name}--msg:${this.msg}`
  }
}

interface ShareChannel {
  /** The first part of its methods' names. */
  app: 'wechat' | 'tencent'
  method: string
  types: readonly MXShareType[]
}

const { text, image, web, wxMini } = MXShareType

/** Where people of this app share. */
export class ShareHostAdapter {
  readonly channels: Record<string, ShareChannel> = {
    wechat_chat: { app: 'wechat', method: 'wechat:chat_share', types: [image, web, wxMini] },
    wechat_circle: { app: 'wechat', method: 'wechat:circle_share', types: [image, web] },
    tencent_chat: { app: 'tencent', method: 'tencent:chat_share', types: [text, image, web] },
    tencent_circle: { app: 'tencent', method: 'tencent:circle_share', types: [text, image, web] },
  }
}

const hostChannel = 'mx_share'
const log = getLogger('MxShare')

/** Hands pictures and links to the chat apps on the phone. */
export class ShareManager extends PackageModule {
  private readonly channels = new Map<string, ShareChannel>()

  override firstStartHook(): void {
    for (const [name, channel] of Object.entries(lookupService(ShareHostAdapter).channels)) {
      this.channels.set(name, channel)
      host.invoke(hostChannel, `${channel.app}:init`).catch(() => {})
    }
  }

  shareImageTo(channel: string, imageData: Uint8Array): Promise<ShareResult> {
    return this.shareMessage(channel, {
      type: image,
      text: '',
      title: 'TumoFenmo',
      description: '',
      imageData,
    })
  }

  shareWebLinkTo(
    channel: string,
    webUrl: string,
    description: string,
    thumbData: Uint8Array,
  ): Promise<ShareResult> {
    const title = '滴滴！快来和我匹配！'
    return this.shareMessage(channel, { type: web, text: '', title, description, thumbData, webUrl })
  }

  async shareMessage(name: string, message: ShareMessage): Promise<ShareResult> {
    const channel = this.channels.get(name)
    if (!channel) {
      log.info(`no provider for ${name}`)
      return new ShareResult(MXShareResultCode.notSupoort)
    }
    if (!channel.types.includes(message.type)) {
      log.info(`provider:${name} not support type:${message.type.name}`)
      return new ShareResult(MXShareResultCode.notSupoort)
    }
    if (!(await this.isChannelInstalled(name))) return new ShareResult(MXShareResultCode.notInstall)
    const sent = { ...message, type: message.type.position }
    return readAnswer(await host.invoke<string>(hostChannel, channel.method, sent))
  }

  async isChannelInstalled(name: string): Promise<boolean> {
    const channel = this.channels.get(name)
    return channel ? host.invoke<boolean>(hostChannel, `${channel.app}:isInstalled`) : false
  }
}

function readAnswer(answer: string): ShareResult {
  const json: unknown = JSON.parse(answer)
  if (!isJsonObject(json) || !Number.isInteger(json.code)) throw new TypeError(`no share result: ${answer}`)
  const code = MXShareResultCode.members[json.code as number] ?? MXShareResultCode.unKnow
  return new ShareResult(code, typeof json.msg === 'string' ? json.msg : null)
}

export const shareManager = single(() => new ShareManager())
