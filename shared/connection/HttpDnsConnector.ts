import type { ConnectionMetrics } from './ConnectionMetrics'
import type { HttpDnsResolver } from './HttpDnsResolver'
import type { IpBlacklist } from './IpBlacklist'

/** How a phone opens a connection. */
interface SocketSteps<Socket> {
  connect(address: string, port: number, timeout?: number): Promise<Socket>
  /** The TLS handshake, with the certificate checked for this host. */
  secure(socket: Socket, host: string): Promise<Socket>
  destroy(socket: Socket): void
}

interface ConnectOptions {
  /** ms for each address; 10,000 when nothing is said, but for a proxy */
  timeout?: number
  proxy?: { host: string; port: number }
  /** Takes what is measured of the connection. */
  record?(metrics: ConnectionMetrics): void
}

class ConnectFailure extends Error {
  constructor(
    readonly phase: 'dns' | 'connect' | 'tls',
    message: string,
    cause?: unknown,
  ) {
    super(message, { cause })
  }
}

/** As a phone's own resolver tells it. */
const notResolved = { message: 'DNS resolution failed', code: 0 }

/** A connection that is being opened. */
interface ConnectionTask<Socket> {
  socket: Promise<Socket>
  /** Nobody wants the socket any more: it is closed, as soon as there is one. */
  cancel(): void
}

interface Target {
  url: URL
  timeout: number
  record(metrics: ConnectionMetrics): void
}

/** What the attempts at the addresses of one host share. */
interface Race extends Target {
  isWon: boolean
  failures: ConnectFailure[]
}

/** Opens connections for phones that leave this to the app: to all addresses of a host at once, the first one wins. */
export class HttpDnsConnector<Socket> {
  constructor(
    private readonly steps: SocketSteps<Socket>,
    private readonly resolver: HttpDnsResolver,
    private readonly blacklist: IpBlacklist,
    private readonly log: (line: string) => void,
  ) {}

  connectWithHttpDns(url: URL, options: ConnectOptions = {}): ConnectionTask<Socket> {
    const socket = this.connect(url, options)
    return { socket, cancel: () => void socket.then((opened) => this.steps.destroy(opened)).catch(() => {}) }
  }

  private async connect(url: URL, { timeout, proxy, record = () => {} }: ConnectOptions) {
    if (proxy) {
      this.log(`Connecting via proxy: ${proxy.host}:${proxy.port}`)
      return this.steps.connect(proxy.host, proxy.port, timeout)
    }
    try {
      const addresses = await this.addressesOf(url.hostname, record)
      return await this.connectToAny(addresses, { url, timeout: timeout ?? 10_000, record })
    } catch (error) {
      if (error instanceof ConnectFailure) record({ error: error.message, errorPhase: error.phase })
      throw error
    }
  }

  private async addressesOf(host: string, record: (metrics: ConnectionMetrics) => void): Promise<string[]> {
    const start = performance.now()
    let addresses = await this.resolver.resolveHost(host)
    if (addresses.length === 0) {
      this.log(`Start backup dns resolve for host: ${host}`)
      addresses = await this.resolver.resolveHostBackup(host)
    }
    record({ dnsDuration: performance.now() - start, reusedConn: false })
    if (addresses.length === 0) {
      this.log(`DNS resolution failed for host: ${host}`)
      throw new ConnectFailure('dns', `Failed to resolve host: ${host}`, notResolved)
    }
    this.log(`Resolved IPs for ${host}: ${addresses.join(', ')}`)
    return addresses
  }

  /** The second try leaves nothing out: neither what failed lately nor what only the backup service knows. */
  private async connectToAny(addresses: string[], target: Target): Promise<Socket> {
    const host = target.url.hostname
    const usable = this.blacklist.usable(host, addresses)
    if (usable.length === 0)
      this.log(`All ${addresses.length} IPs are blacklisted for ${host}, using all IPs for retry`)
    try {
      return await this.raceConnect(usable.length > 0 ? usable : addresses, target)
    } catch {
      this.log(`Start retry dns resolve for host: ${host}`)
      const all = [...new Set([...addresses, ...(await this.resolver.resolveHostBackup(host))])]
      if (all.length === 0) {
        this.log(`Failed to resolve host after retry for host: ${host}`)
        throw new ConnectFailure('dns', `Failed to resolve host after retry: ${host}`, notResolved)
      }
      this.log(`Retry with all ${all.length} IPs (including blacklisted) for ${host}`)
      return this.raceConnect(all, target)
    }
  }

  /** When all fail it tells the first error, and the phase of the last. */
  private async raceConnect(addresses: string[], target: Target): Promise<Socket> {
    const host = target.url.hostname
    if (addresses.length === 0) throw new ConnectFailure('connect', `No IPs to connect to for ${host}`)
    const race: Race = { ...target, isWon: false, failures: [] }
    return Promise.any(addresses.map((address) => this.open(address, race))).catch(() => {
      const { failures } = race
      const nothing = `Failed to connect to host: ${host}, no valid connection established.`
      throw new ConnectFailure(failures.at(-1)?.phase ?? 'connect', failures[0]?.message ?? nothing)
    })
  }

  private async open(address: string, race: Race): Promise<Socket> {
    const { steps, blacklist } = this
    const { url, timeout } = race
    const host = url.hostname
    const isHttps = url.protocol === 'https:'
    const port = Number(url.port) || (isHttps ? 443 : 80)
    const metrics: ConnectionMetrics = { remoteIp: address, reusedConn: false }
    let socket: Socket | undefined
    try {
      const start = performance.now()
      socket = await steps.connect(address, port, timeout)
      metrics.connectDuration = performance.now() - start
      if (isHttps && !race.isWon) {
        socket = await steps.secure(socket, host)
        metrics.tlsDuration = performance.now() - start - metrics.connectDuration
      }
    } catch (error) {
      this.log(
        socket
          ? `TLS handshake failed for ${host} on IP: ${address}, error: ${error}`
          : `Connection failed to ${host} on port ${port} using IP: ${address}, error: ${error}, timeout: ${timeout} ms`,
      )
      if (socket) steps.destroy(socket)
      blacklist.add(host, address, error)
      const message = error instanceof Error ? error.message : String(error)
      const failure = new ConnectFailure(socket ? 'tls' : 'connect', message)
      race.failures.push(failure)
      throw failure
    }
    if (race.isWon) {
      steps.destroy(socket)
      throw new Error('another address was faster')
    }
    race.isWon = true
    blacklist.remove(host, address)
    race.record(metrics)
    this.log(`Successfully connected to ${host} on port ${port} using IP: ${address}`)
    return socket
  }
}
