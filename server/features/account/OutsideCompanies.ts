import { randomBytes } from 'node:crypto'

/** Somebody as WeChat, QQ, Apple, Alipay or the carrier of a phone knows them. */
export interface OutsidePerson {
  company: 'wechat' | 'qq' | 'apple' | 'alipay' | 'carrier'
  /** Their id there; for Alipay and a carrier the phone number. */
  subject: string
  nickname: string
  /** Who has asked, where the company was brought a request that tells: nobody else can use the code. */
  askedBy?: number | undefined
}

const codeLife = 5 * 60_000

/** Plays the companies that vouch for people: each gives a code, and takes it back once. */
export class OutsideCompanies {
  private readonly codes = new Map<string, OutsidePerson & { expiresAt: number }>()

  vouchFor(person: OutsidePerson): string {
    for (const [code, { expiresAt }] of this.codes) {
      // Those behind it are newer.
      if (expiresAt >= Date.now()) break
      this.codes.delete(code)
    }
    const code = randomBytes(24).toString('base64url')
    this.codes.set(code, { ...person, expiresAt: Date.now() + codeLife })
    return code
  }

  /** Nobody for an unknown, used or old code, and for one of another company or user. */
  personOf(company: OutsidePerson['company'], code: string, userId?: number): OutsidePerson | null {
    const person = this.codes.get(code)
    if (person?.company !== company || person.askedBy !== userId) return null
    this.codes.delete(code)
    return person.expiresAt < Date.now() ? null : person
  }
}
