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
  private config: NetConfig | null = null

  /** Sets up the client of a type. A client that exists stays and takes the new configuration. */
  initNetClient(config: NetConfig, bizType = ''): void {
    this.config = config
    this.configureClient(this.clientOf(bizType, config), config)
  }

  clientForBizType(bizType = ''): HttpClient {
    if (!this.config) {
      getLogger('网络日志').warning(notReady)
      throw new Error(notReady)
    }
    const known = this.clients.get(bizType || 'default')
    if (known) return known
    const client = this.clientOf(bizType, this.config)
    this.configureClient(client, this.config)
    return client
  }

  private clientOf(bizType: string, { transport }: NetConfig): HttpClient {
    const type = bizType || 'default'
    const client = this.clients.get(type) ?? new HttpClient(transport)
    this.clients.set(type, client)
    return client
  }

  private configureClient(client: HttpClient, config: NetConfig): void {
    client.baseUrl = config.baseUrl
    client.timeouts = config.timeouts
    client.transport = config.transport
    if (config.interceptors.length > 0) client.interceptors = config.interceptors
  }
}

export const netClientManager = single(() => new NetClientManager())
