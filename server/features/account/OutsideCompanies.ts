import { randomBytes } from 'node:crypto'

/** Somebody as WeChat, QQ, Apple or the carrier of a phone knows them. */
export interface OutsidePerson {
  company: 'wechat' | 'qq' | 'apple' | 'carrier'
  /** Their id there; for a carrier the phone number. */
  subject: string
  nickname: string
}

const codeLife = 5 * 60_000

/** Plays the companies that vouch for people: each gives a code, and takes it back once. */
export class OutsideCompanies {
  private readonly codes = new Map<string, OutsidePerson & { expiresAt: number }>()

  vouchFor(person: OutsidePerson): string {
    for (const [code, { expiresAt }] of this.codes) if (expiresAt < Date.now()) this.codes.delete(code)
    const code = randomBytes(24).toString('base64url')
    this.codes.set(code, { ...person, expiresAt: Date.now() + codeLife })
    return code
  }

  /** Nobody for an unknown, used or old code, and for one of another company. */
  personOf(company: OutsidePerson['company'], code: string): OutsidePerson | null {
    const person = this.codes.get(code)
    if (person?.company !== company) return null
    this.codes.delete(code)
    return person.expiresAt < Date.now() ? null : person
  }
}
