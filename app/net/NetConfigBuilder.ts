import { single } from '../core/single'
import type { Interceptor, Timeouts, Transport } from './HttpClient'
import type { NetConfig } from './NetClientManager'
import { xhrTransport } from './xhrTransport'

/** Where the shared configuration is put together: each part of the start adds what it knows. */
export class NetConfigBuilder {
  private readonly config: NetConfig = {
    baseUrl: '',
    interceptors: [],
    timeouts: { connect: 15_000, send: 15_000, receive: 30_000 },
    transport: xhrTransport,
  }

  setNetBaseUrl(baseUrl: string): this {
    this.config.baseUrl = baseUrl
    return this
  }

  /** One that is there already doesn't run twice. */
  addNetInterceptors(given: Interceptor[]): this {
    const { interceptors } = this.config
    interceptors.push(...given.filter((interceptor) => !interceptors.includes(interceptor)))
    return this
  }

  setNetTimeouts(timeouts: Partial<Timeouts>): this {
    this.config.timeouts = { ...this.config.timeouts, ...timeouts }
    return this
  }

  setNetTransport(transport: Transport): this {
    this.config.transport = transport
    return this
  }

  build(): NetConfig {
    return { ...this.config }
  }
}

export const netConfigBuilder = single(() => new NetConfigBuilder())
