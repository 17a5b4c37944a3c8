import { getLogger } from '../core/log'
import { single } from '../core/single'
import { HttpClient, type Interceptor, type Timeouts, type Transport } from './HttpClient'

export interface NetConfig {
  baseUrl: string
  interceptors: Interceptor[]
  timeouts: Timeouts
  transport: Transport
}

const notReady = '网络库没有进行初始化操作，请检查~~~'

/** One HTTP client per business type, all set up alike. */
export class NetClientManager {
  private readonly clients = new Map<string, HttpClient>()
  private readonly configured = new Set<HttpClient>()
  private config: NetConfig | null = null

  /** Sets up the client of a type. A client that exists stays and takes the new configuration. */
  initNetClient(config: NetConfig, bizType = ''): void {
    this.config = config
    this.configureClient(this.clientOf(bizType, config))
  }

  clientForBizType(bizType = ''): HttpClient {
    if (!this.config) throw new Error(notReady)
    const client = this.clientOf(bizType, this.config)
    if (!this.configured.has(client)) this.configureClient(client)
    return client
  }

  /** Without a configuration, or with one that can't be, the client stays as it was. */
  configureClient(client: HttpClient): void {
    if (!this.config) {
      getLogger('网络日志').warning(notReady)
      return
    }
    const { baseUrl, interceptors, timeouts, transport } = this.config
    if (baseUrl && !URL.canParse(baseUrl)) throw new TypeError(`"${baseUrl}" is no address`)
    if (Object.values(timeouts).some((ms) => ms < 0)) throw new RangeError('a time-out is negative')
    Object.assign(client, { baseUrl, timeouts, transport })
    if (interceptors.length > 0) client.interceptors = [...interceptors]
    this.configured.add(client)
  }

  private clientOf(bizType: string, { transport }: NetConfig): HttpClient {
    const type = bizType || 'default'
    const client = this.clients.get(type) ?? new HttpClient(transport)
    this.clients.set(type, client)
    return client
  }
}

export const netClientManager = single(() => new NetClientManager())
