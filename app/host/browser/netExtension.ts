import { getLogger } from '../../core/log'
import type { ChannelMethods } from '../bridge'

const log = getLogger('phone')
const cannot = (what: string) => log.info(`a browser opens its own connections: ${what}`)

export const netExtensionChannel: ChannelMethods = {
  startHttpDns: () => cannot('hosts are resolved by it, not by the app'),
  startWebProxy: () => cannot('web pages get no proxy'),
  useProxy: (address: string) => cannot(`the proxy ${address} is not used`),
}
