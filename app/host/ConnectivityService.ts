import { ValueNotifier } from '../core/Observable'
import { single } from '../core/single'
import { host } from './bridge'

export const connectionKinds = ['wifi', 'mobile', 'ethernet', 'bluetooth', 'vpn', 'other', 'none'] as const
export type ConnectionKind = (typeof connectionKinds)[number]

export const connectivityChannelName = 'connectivity'

export class ConnectivityService {
  /** As the phone names it. */
  readonly connection = new ValueNotifier<ConnectionKind>('wifi')
  /** True until the phone says otherwise. */
  readonly isOnline = new ValueNotifier(true)
  private started = false

  async startConnectivityMonitor(): Promise<void> {
    if (this.started) return
    this.started = true
    const take = (kind: ConnectionKind) => {
      this.isOnline.value = onlineForConnection(kind, this.isOnline.value)
      this.connection.value = kind
    }
    host.handle(connectivityChannelName, (_method, kind) => take(kind as ConnectionKind))
    await host.invoke(connectivityChannelName, 'watch')
    take(await host.invoke<ConnectionKind>(connectivityChannelName, 'current'))
  }
}

/** Bluetooth and VPN lie over another connection and say nothing about it. */
export function onlineForConnection(kind: ConnectionKind, current: boolean): boolean {
  if (kind === 'bluetooth' || kind === 'vpn') return current
  return kind === 'ethernet' || kind === 'mobile' || kind === 'wifi'
}

export const connectivityService = single(() => new ConnectivityService())
