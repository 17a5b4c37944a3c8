import { getLogger } from '../core/log'
import { single } from '../core/single'
import { host } from './bridge'
import { deviceBrand } from './device'
import { localNotificationsChannelName } from './localNotifications'

export const pushChannelName = 'push/channel'

/** Whether the phone shows the app's notifications. */
export const getPushSwitchState = () => host.invoke<boolean>(pushChannelName, 'push:switch_state')

/** What a phone shows while the app is closed, and what happens when somebody taps it. */
export class MXPush {
  private readonly log = getLogger('MXPushLog')
  private payloadHandler: ((payload: string) => unknown) | null = null

  constructor() {
    host.handle(pushChannelName, (method, payload) => {
      if (method === 'push:clickMessage') this.onPushNativePayload(payload as string | null)
    })
    host.handle(localNotificationsChannelName, (_method, payload) =>
      this.notificationTapBackground(payload as string | null),
    )
    host.handle('mx_im', (method, data) => {
      if (method === 'handleRegister' || method === 'register')
        getLogger('MX_PUSH').info(`handleRegister:data:${JSON.stringify(data)}`)
    })
  }

  /** After the consent and before the first page. `open` opens what a tapped push is about. */
  async start(
    service: { biz: string; url: string; channelId?: string },
    open: (payload: string) => unknown,
  ): Promise<void> {
    this.payloadHandler = open
    await host.invoke(pushChannelName, 'push:config', service)
  }

  onPushNativePayload(payload: string | null): void {
    this.log.info(payload ? `MXPush 原生回传信息: ${payload}` : 'MXPush 原生回传信息为空！！！')
    if (!payload) return
    if (!this.payloadHandler) throw new Error('a push was tapped before the app could take it')
    this.payloadHandler(payload)
  }

  /** A notification that the app itself has shown, tapped while the app is in the background. */
  notificationTapBackground(payload: string | null): void {
    this.log.info(`MXPush 点击本地通知${payload === null ? ', payload 为空' : ` payload: ${payload}`}`)
    if (payload !== null) this.onPushNativePayload(payload)
  }

  /** The number at the app's icon. */
  clearAppBadge(): void {
    void this.tellPhone('push:setBadge', 0)
  }

  /** The push that has started the app, if one has. */
  async checkOfflinePushJump(): Promise<void> {
    const payload = await this.tellPhone<string>('offlinePush:checkJump')
    this.log.info(`offlinePush:checkJump ${payload}`)
    if (payload) this.onPushNativePayload(payload)
  }

  /** The phone gets what is meant for whoever is signed in by this token. */
  bindUser(token: string): void {
    void this.tellPhone('push:bind', token)
  }

  /** Also without a connection: from now on nothing shows for that person. */
  unbindUser(): void {
    void this.tellPhone('push:unbind')
  }

  /** After each sign-in to the chat. */
  async syncPushInfo(userID: string, imId: string): Promise<void> {
    if (!userID) return this.log.info('MXPush 同步信息失败, userID 为空')
    if (!imId) return this.log.info('MXPush 同步信息失败, imId 为空, Android 必须设置 imId')
    const info = { userID, imId }
    this.log.info(`MXPush 同步信息: ${JSON.stringify(info)}`)
    await this.tellPhone('push:async_info', info)
  }

  /** Not before the consent. */
  private async tellPhone<Answer>(method: string, argument?: unknown): Promise<Answer | null> {
    return this.payloadHandler && host.invoke<Answer>(pushChannelName, method, argument)
  }
}

export const mxPush = single(() => new MXPush())

const brandFamilies: Partial<Record<string, string>> = {
  huawei: 'huawei',
  honor: 'huawei',
  nova: 'huawei',
  redmi: 'xiaomi',
}

/** Whose push service this phone has. */
export function pushBrand(): string {
  const brand = deviceBrand().toLowerCase()
  return brandFamilies[brand] ?? brand
}
