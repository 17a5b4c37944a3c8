const mostHosts = 100

/** The addresses of the hosts used last. */
export class DnsCache {
  private readonly hosts = new Map<string, { addresses: string[]; until: number }>()

  constructor(
    private readonly now: () => number,
    private readonly minutes = 15,
  ) {}

  get(host: string): string[] {
    const entry = this.hosts.get(host)
    this.hosts.delete(host)
    if (!entry || this.now() > entry.until) return []
    this.hosts.set(host, entry)
    return entry.addresses
  }

  put(host: string, addresses: string[]): void {
    this.hosts.delete(host)
    const [oldest] = this.hosts.keys()
    if (oldest !== undefined && this.hosts.size >= mostHosts) this.hosts.delete(oldest)
    this.hosts.set(host, { addresses, until: this.now() + this.minutes * 60_000 })
  }
}
