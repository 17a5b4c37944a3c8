import type { PaymentAppName } from './browser/paymentApps/openPaymentApp'
import { PanelSetting } from './PanelSetting'

/** What the panel asks of the windows of its phone. */
export type PanelCommand =
  | { type: 'open'; location: string; extra: unknown }
  | { type: 'link'; link: string }
  | { type: 'tapPush'; payload: string }
  | { type: 'chatEvent'; event: string; argument: unknown }
  | { type: 'chatText'; text: string }
  | { type: 'registerPush' }
  | { type: 'openHomeScreen' }
  | { type: 'openAlipayAgain' }
  | { type: 'openPaymentApp'; app: PaymentAppName }
  | { type: 'throwError' }
  | { type: 'systemBack' }
  | { type: 'upload'; file: File; kind: string; subDirectory: string }

/** How the upload that the panel asked for ended: an address, or what a person would read. */
export const lastUpload = new PanelSetting<string>('lastUpload', '')

/** What a window tells the panel. */
export interface HostLine {
  time: number
  tag: string
  message: string
  level: number
}

type PanelMessage = { to: 'app'; command: PanelCommand } | { to: 'panel'; line: HostLine }

const channelName = 'host.panel'

/** Connects panel and app, which are two pages of one origin: side by side, or two windows. */
export class PanelConnection {
  private readonly channel = new BroadcastChannel(channelName)

  send(command: PanelCommand): void {
    this.channel.postMessage({ to: 'app', command } satisfies PanelMessage)
  }

  tell(line: HostLine): void {
    this.channel.postMessage({ to: 'panel', line } satisfies PanelMessage)
  }

  onCommand(handler: (command: PanelCommand) => void): void {
    this.channel.addEventListener('message', ({ data }: MessageEvent<PanelMessage>) => {
      if (data.to === 'app') handler(data.command)
    })
  }

  onLine(handler: (line: HostLine) => void): () => void {
    const listener = ({ data }: MessageEvent<PanelMessage>) => {
      if (data.to === 'panel') handler(data.line)
    }
    this.channel.addEventListener('message', listener)
    return () => this.channel.removeEventListener('message', listener)
  }
}
