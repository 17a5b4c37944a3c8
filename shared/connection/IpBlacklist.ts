import { formatDate } from '../dates'

const duration = 5 * 60_000
const mostEntries = 500
const cleanupBatch = 100

/** Addresses that have just failed for a host. They may work for another. */
export class IpBlacklist {
  private readonly expiries = new Map<string, number>()

  constructor(
    private readonly now: () => number,
    private readonly log: (line: string) => void,
  ) {}

  add(host: string, ip: string, error?: unknown): void {
    if (this.expiries.size >= mostEntries) {
      this.removeExpired()
      this.removeOldest()
    }
    const expiry = this.now() + duration
    this.expiries.set(`${host}:${ip}`, expiry)
    const until = formatDate(new Date(expiry), 'yyyy-MM-dd HH:mm:ss')
    const reason = error === undefined ? '' : ` (error: ${error})`
    this.log(`IP ${ip} for ${host} added to blacklist until ${until}${reason}`)
  }

  remove(host: string, ip: string): void {
    if (this.expiries.delete(`${host}:${ip}`)) this.log(`IP ${ip} for ${host} removed from blacklist`)
  }

  usable(host: string, ips: string[]): string[] {
    return ips.filter((ip) => !this.isBlacklisted(host, ip))
  }

  isBlacklisted(host: string, ip: string): boolean {
    const key = `${host}:${ip}`
    const expiry = this.expiries.get(key)
    if (expiry === undefined) return false
    const remaining = expiry - this.now()
    if (remaining >= 0) {
      this.log(`IP ${ip} for ${host} is in blacklist (remaining: ${Math.trunc(remaining / 1000)}s)`)
      return true
    }
    this.expiries.delete(key)
    this.log(`IP ${ip} for ${host} blacklist expired, removed`)
    return false
  }

  private removeExpired(): void {
    const expired = [...this.expiries].filter(([, expiry]) => expiry < this.now())
    for (const [key] of expired) this.expiries.delete(key)
    if (expired.length > 0) this.log(`Cleaned up ${expired.length} expired blacklist entries`)
  }

  private removeOldest(): void {
    if (this.expiries.size === 0) return
    const byAge = [...this.expiries].sort(([, one], [, other]) => one - other)
    for (const [key] of byAge.slice(0, cleanupBatch)) this.expiries.delete(key)
    this.log(`Cleaned up ${cleanupBatch} oldest blacklist entries`)
  }
}
