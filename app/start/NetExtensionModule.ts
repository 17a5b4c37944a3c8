import { getLogger } from '../core/log'
import { getOnlineConfig } from '../core/onlineConfig'
import { getStoreValue } from '../core/StoreBox'
import { PackageModule } from '../core/serviceRegistry'
import { deviceStore } from '../core/stores'
import { host } from '../host/bridge'

const channel = 'mx_net_extension'
const log = getLogger(channel)

const isSwitchedOn = (name: string, whenNotSaid: boolean) =>
  (getOnlineConfig<Record<string, unknown>>('net.dns.config', {})[name] ?? whenNotSaid) === true

/** How the phone connects: the server may ask for a resolver of the app's own, a developer for a proxy. */
export class NetExtensionModule extends PackageModule {
  override async firstStartHook(): Promise<void> {
    const isOn = isSwitchedOn('enable_httpdns', true)
    log.info(`HTTPDNS is ${isOn ? 'enabled' : 'disabled'}`)
    if (isOn) {
      log.info('设置全局 HttpOverrides')
      await host.invoke(channel, 'startHttpDns')
    }
    const proxy = getStoreValue('', 'http_proxy', deviceStore())
    if (proxy) await host.invoke(channel, 'useProxy', proxy)
  }

  override secondStartHook(): void {
    const isOn = isSwitchedOn('enable_webView_dns', false)
    log.info(`web proxy enabled: ${isOn}`)
    if (isOn) void host.invoke(channel, 'startWebProxy')
  }
}
