import type { ConnectionMetrics } from './ConnectionMetrics'
import type { HttpDnsResolver } from './HttpDnsResolver'
import type { IpBlacklist } from './IpBlacklist'

/** How a phone opens a connection. */
export interface SocketSteps<Socket> {
  connect(address: string, port: number, timeout: number): Promise<Socket>
  /** The TLS handshake, with the certificate checked for this host. */
  secure(socket: Socket, host: string): Promise<Socket>
  destroy(socket: Socket): void
}

export interface ConnectOptions {
  /** ms for each address */
  timeout?: number
  proxy?: { host: string; port: number }
  /** Takes what is measured of the connection. */
  record?(metrics: ConnectionMetrics): void
}

class ConnectFailure extends Error {
  constructor(
    readonly phase: 'dns' | 'connect' | 'tls',
    message: string,
  ) {
    super(message)
  }
}

interface Opened<Socket> {
  socket: Socket
  metrics: ConnectionMetrics
}

/** Opens connections for phones that leave this to the app: to all addresses of a host at once, the first one wins. */
export class HttpDnsConnector<Socket> {
  constructor(
    private readonly steps: SocketSteps<Socket>,
    private readonly resolver: HttpDnsResolver,
    private readonly blacklist: IpBlacklist,
    private readonly log: (line: string) => void,
  ) {}

  async connectWithHttpDns(url: URL, options: ConnectOptions = {}): Promise<Socket> {
    const { timeout = 10_000, proxy, record = () => {} } = options
    if (proxy) return this.steps.connect(proxy.host, proxy.port, timeout)
    try {
      const addresses = await this.addressesOf(url.hostname, record)
      const { socket, metrics } = await this.connectToAny(addresses, url, timeout)
      record(metrics)
      return socket
    } catch (error) {
      if (error instanceof ConnectFailure) record({ error: error.message, errorPhase: error.phase })
      throw error
    }
  }

  private async addressesOf(host: string, record: (metrics: ConnectionMetrics) => void): Promise<string[]> {
    const start = performance.now()
    const found = await this.resolver.resolveHost(host)
    const addresses = found.length > 0 ? found : await this.resolver.resolveHostBackup(host)
    record({ dnsDuration: performance.now() - start, reusedConn: false })
    if (addresses.length === 0) throw new ConnectFailure('dns', `Failed to resolve host: ${host}`)
    return addresses
  }

  /** The second try leaves nothing out: neither what failed lately nor what only the backup service knows. */
  private async connectToAny(addresses: string[], url: URL, timeout: number): Promise<Opened<Socket>> {
    const host = url.hostname
    const usable = this.blacklist.usable(host, addresses)
    try {
      return await this.raceConnect(usable.length > 0 ? usable : addresses, url, timeout)
    } catch {
      this.log(`Start retry dns resolve for host: ${host}`)
      const others = await this.resolver.resolveHostBackup(host)
      return this.raceConnect([...new Set([...addresses, ...others])], url, timeout)
    }
  }

  /** When all fail it tells the first error, and the phase of the last. */
  private async raceConnect(addresses: string[], url: URL, timeout: number): Promise<Opened<Socket>> {
    const failures: ConnectFailure[] = []
    let isWon = false
    const attempt = async (address: string) => {
      const opened = await this.open(address, url, timeout).catch((failure) => {
        failures.push(failure)
        throw failure
      })
      if (isWon) {
        this.steps.destroy(opened.socket)
        throw new Error('another address was faster')
      }
      isWon = true
      return opened
    }
    return Promise.any(addresses.map(attempt)).catch(() => {
      throw new ConnectFailure(failures.at(-1)?.phase ?? 'connect', failures[0]?.message ?? '')
    })
  }

  private async open(address: string, url: URL, timeout: number): Promise<Opened<Socket>> {
    const { steps, blacklist } = this
    const host = url.hostname
    const isHttps = url.protocol === 'https:'
    const metrics: ConnectionMetrics = { remoteIp: address, reusedConn: false }
    let socket: Socket | undefined
    try {
      const start = performance.now()
      socket = await steps.connect(address, Number(url.port) || (isHttps ? 443 : 80), timeout)
      metrics.connectDuration = performance.now() - start
      if (isHttps) {
        socket = await steps.secure(socket, host)
        metrics.tlsDuration = performance.now() - start - metrics.connectDuration
      }
    } catch (error) {
      const phase = socket ? 'tls' : 'connect'
      if (socket) steps.destroy(socket)
      blacklist.add(host, address)
      this.log(`${phase} to ${host} failed on IP ${address}: ${error}`)
      throw new ConnectFailure(phase, error instanceof Error ? error.message : String(error))
    }
    blacklist.remove(host, address)
    return { socket, metrics }
  }
}
