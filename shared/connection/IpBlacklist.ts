const duration = 5 * 60_000
const mostEntries = 500
const cleanupBatch = 100

/** Addresses that have just failed for a host. They may work for another. */
export class IpBlacklist {
  private readonly expiries = new Map<string, number>()

  constructor(private readonly now: () => number) {}

  add(host: string, ip: string): void {
    if (this.expiries.size >= mostEntries) this.makeRoom()
    this.expiries.set(`${host}:${ip}`, this.now() + duration)
  }

  remove(host: string, ip: string): void {
    this.expiries.delete(`${host}:${ip}`)
  }

  usable(host: string, ips: string[]): string[] {
    return ips.filter((ip) => !this.isBlacklisted(host, ip))
  }

  private isBlacklisted(host: string, ip: string): boolean {
    const expiry = this.expiries.get(`${host}:${ip}`)
    if (expiry !== undefined && this.now() <= expiry) return true
    this.remove(host, ip)
    return false
  }

  private makeRoom(): void {
    const byAge = [...this.expiries].sort(([, one], [, other]) => one - other)
    const expired = byAge.filter(([, expiry]) => expiry < this.now()).length
    for (const [key] of byAge.slice(0, expired + cleanupBatch)) this.expiries.delete(key)
  }
}
