import { type SentPush, signedOutCode } from '../../../shared/records/push'
import { ValueNotifier } from '../../core/Observable'
import { single } from '../../core/single'
import { type ChannelMethods, host } from '../bridge'
import { deviceBrand } from '../device'
import { hasExited } from '../exitApp'
import { type LocalNotification, localNotificationsChannelName } from '../localNotifications'
import { offline } from '../network'
import { PanelSetting } from '../PanelSetting'
import { Permission, PermissionStatus } from '../permissions'
import { pushChannelName } from '../push'
import { isAppInFront, onLifecycleChange } from './lifecycle'
import { openApp } from './links'
import { permissionSettings } from './permissionSettings'

interface ReceivedPush {
  /** Tells whether it comes for the second time. */
  key: string
  title: string
  text: string
  /** What the app gets by a tap. */
  payload: string
}

const mostKept = 20
/** The last ones, the newest first, as JSON. */
export const received = new PanelSetting<string>('push.received', '[]')
export const readPushes = (text: string): ReceivedPush[] => JSON.parse(text)

export const badgeNumber = new PanelSetting<number>('push.badge', 0)
/** They show as notifications of the browser too. */
export const usesBrowserNotifications = new PanelSetting<boolean>('push.browserNotifications', false)
/** With which push the app is started next time. */
const heldPush = new PanelSetting<string>('push.held', '')

/** Over the phone's screen, until somebody taps them. */
export const pushBanners = single(() => new ValueNotifier<readonly ReceivedPush[]>([]))

export function closeBanner(key: string): void {
  pushBanners().value = pushBanners().value.filter((push) => push.key !== key)
}

const localKey = 'local '

/** Brings the app to the front, or starts it, and the app opens what the push is about. */
export async function tapPush(payload: string, key = ''): Promise<void> {
  if (hasExited.value) heldPush.value = payload
  if (!openApp()) return
  await host.whenAppListens(pushChannelName)
  if (key.startsWith(localKey)) await host.call(localNotificationsChannelName, 'tapped', payload)
  else await host.call(pushChannelName, 'push:clickMessage', payload)
}

function show({ id, at, title, text, route, extra }: SentPush): void {
  const push = { key: `${at} ${id}`, title, text, payload: JSON.stringify({ route, extra }) }
  if (!readPushes(received.value).some(({ key }) => key === push.key)) showOnPhone(push)
}

/** One with the same key goes. */
function showOnPhone(push: ReceivedPush): void {
  if (permissionSettings[Permission.notifications].value !== PermissionStatus.granted) return
  const known = readPushes(received.value).filter(({ key }) => key !== push.key)
  received.value = JSON.stringify([push, ...known].slice(0, mostKept))
  if (isAppInFront()) return
  badgeNumber.value += 1
  closeBanner(push.key)
  pushBanners().value = [push, ...pushBanners().value]
  if (usesBrowserNotifications.value) showBrowserNotification(push)
}

function showBrowserNotification({ key, title, text, payload }: ReceivedPush): void {
  if (Notification.permission !== 'granted') return
  // Each window of the phone shows it; the browser keeps one.
  new Notification(title, { body: text, tag: key }).onclick = () => {
    closeBanner(key)
    void tapPush(payload, key)
  }
}

/** ms for which somebody who has come back to the app still sees what came meanwhile */
const bannersStayFor = 5000

function closeBannersInFront(): void {
  if (isAppInFront()) pushBanners().value = []
}

const pauseBetweenTries = 2000

/** The phone's own connection to the push service. It doesn't end with the app. */
class PushConnection {
  private socket: WebSocket | null = null
  private retry: ReturnType<typeof setTimeout> | undefined
  private address = ''
  private token = ''

  constructor() {
    offline.subscribe(() => (offline.value ? this.socket?.close() : this.open()))
    window.addEventListener('online', () => this.open())
    onLifecycleChange(() => {
      if (isAppInFront()) setTimeout(closeBannersInFront, bannersStayFor)
    })
  }

  setAddress(url: string): void {
    this.address = `${url.replace(/^http/, 'ws')}/push`
    this.open()
  }

  bind(token: string): void {
    if (token === this.token) return
    if (this.token) this.unbind()
    this.token = token
    this.open()
  }

  /** What has come for that person goes too. */
  unbind(): void {
    this.token = ''
    this.socket?.close()
    this.socket = null
    pushBanners().value = []
    received.value = '[]'
    heldPush.value = ''
    badgeNumber.value = 0
  }

  private open(): void {
    clearTimeout(this.retry)
    if (this.socket || !this.address || !this.token || offline.value) return
    const { token } = this
    const socket = new WebSocket(this.address)
    this.socket = socket
    socket.onopen = () => socket.send(token)
    socket.onmessage = ({ data }) => {
      if (this.socket !== socket) return
      const push: SentPush = JSON.parse(data)
      show(push)
      socket.send(String(push.id))
    }
    socket.onclose = ({ code }) => {
      if (this.socket !== socket) return
      this.socket = null
      if (code === signedOutCode) this.token = ''
      else this.retry = setTimeout(() => this.open(), pauseBetweenTries)
    }
  }
}

/** What the app itself announces shows as a push does. */
export const localNotificationsChannel: ChannelMethods = {
  show: ({ id, title, text, payload }: LocalNotification) =>
    showOnPhone({ key: localKey + id, title, text, payload }),
}

const connection = single(() => new PushConnection())

export const pushChannel: ChannelMethods = {
  'push:switch_state': () => permissionSettings[Permission.notifications].value === PermissionStatus.granted,
  'push:config': ({ url }: { url: string }) => {
    connection().setAddress(url)
    const registration = { brand: deviceBrand(), pushId: 'browser' }
    void host.whenAppListens('mx_im').then(() => host.call('mx_im', 'handleRegister', registration))
  },
  'push:bind': (token: string) => connection().bind(token),
  'push:unbind': () => connection().unbind(),
  'push:async_info': () => {},
  'push:setBadge': (count: number) => {
    badgeNumber.value = count
  },
  /** Once. */
  'offlinePush:checkJump': () => {
    const payload = heldPush.value
    heldPush.value = ''
    return payload || null
  },
}
