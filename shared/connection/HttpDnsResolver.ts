import { isJsonObject } from '../json'
import { DnsCache } from './DnsCache'
import { isPublicAddress } from './publicAddress'

interface ResolverOptions {
  /** The phone's own way to find the addresses of a host. */
  systemLookup(host: string): Promise<string[]>
  /** The service that is asked when the phone finds nothing, and where it is reached. */
  backupUrl: string
  pinnedAddresses: Record<string, string[]>
  /** The JSON body of a reply with status 200; fails for any other. */
  getJson(url: string): Promise<unknown>
  now(): number
  log(line: string, level?: 'info' | 'warning'): void
}

/** Finds the addresses of hosts, also where the phone's resolver is broken or lies. No lookup fails: it finds none. */
export class HttpDnsResolver {
  private backupUrl: string
  private readonly pinnedAddresses: Map<string, string[]>
  /** Hosts that must be reached before anything can be asked. */
  private readonly pinnedHosts = new Set<string>()
  private readonly ignoredAddresses = new Set<string>()
  private cache: DnsCache

  constructor(private readonly options: ResolverOptions) {
    this.backupUrl = options.backupUrl
    this.pinnedAddresses = new Map(Object.entries(options.pinnedAddresses))
    this.pinnedHosts.add(new URL(options.backupUrl).hostname)
    this.cache = new DnsCache(options.now)
  }

  async resolveHost(host: string): Promise<string[]> {
    const known = this.cache.get(host)
    return known.length > 0 ? known : this.lookupFiltered(host, this.options.systemLookup)
  }

  async resolveHostBackup(host: string): Promise<string[]> {
    const pinned = this.pinnedAddresses.get(host) ?? []
    if (this.pinnedHosts.has(host)) return pinned
    const found = await this.lookupFiltered(host, (name) => this.askBackup(name))
    const answer = found.length > 0 ? found : pinned
    if (answer.length > 0) this.cache.put(host, answer)
    return answer
  }

  /** Changes the defaults, in this order. What a mistake leaves unread stays as it was. */
  applyDnsConfig(text: string): void {
    try {
      const { cache_ttl_minutes, ignore_ip_list, ip_config, http_dns_url } = JSON.parse(text)
      if (Number.isInteger(cache_ttl_minutes) && cache_ttl_minutes > 0) {
        this.cache = new DnsCache(this.options.now, cache_ttl_minutes)
        this.options.log(`DNS cache TTL set to ${cache_ttl_minutes} minutes`)
      }
      if (!Array.isArray(ignore_ip_list ?? [])) throw new TypeError('"ignore_ip_list" is no list')
      for (const ip of ignore_ip_list ?? []) this.ignoredAddresses.add(ip)
      if (!isJsonObject(ip_config ?? {})) throw new TypeError('"ip_config" is no object')
      for (const [host, addresses] of Object.entries(ip_config ?? {}))
        if (Array.isArray(addresses)) this.pinnedAddresses.set(host, addresses.map(String))
      if (!http_dns_url) return
      this.pinnedHosts.add(new URL(http_dns_url).hostname)
      this.backupUrl = http_dns_url
    } catch (error) {
      this.options.log(`error parsing dns_config: ${error}`)
    }
  }

  private async lookupFiltered(host: string, lookup: (host: string) => Promise<string[]>): Promise<string[]> {
    const found = await lookup(host).catch(() => [])
    return found.filter((ip) => isPublicAddress(ip) && !this.ignoredAddresses.has(ip))
  }

  private async askBackup(host: string): Promise<string[]> {
    if (!host) return []
    try {
      const url = new URL(`${this.backupUrl.replace(/\/+$/, '')}/config/dns`)
      url.searchParams.set('mx-domain', host)
      const reply = await this.options.getJson(url.href)
      return isJsonObject(reply) && reply.code === 200 && Array.isArray(reply.data)
        ? reply.data.map(String)
        : []
    } catch (error) {
      this.options.log(`fail to get ip list from network, error: ${error}`, 'warning')
      return []
    }
  }
}
