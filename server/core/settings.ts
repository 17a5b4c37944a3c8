import { fileURLToPath } from 'node:url'
import { isHttpAddress } from './addresses'

/** Whoever has slipped hears which setting it was. */
function refuse(name: string, why: string): never {
  console.error(`${name}=${process.env[name]} can't be used: ${why}.`)
  process.exit(1)
}

/** An empty one counts as not set. */
const told = (name: string) => process.env[name]?.trim() || undefined

function portOf(name: string, otherwise: number): number {
  const port = Number(told(name) ?? otherwise)
  return Number.isInteger(port) && port >= 0 && port < 65_536 ? port : refuse(name, 'a port is a number')
}

function addressOf(name: string, otherwise: string): string {
  const address = told(name) ?? otherwise
  return isHttpAddress(address) ? address : refuse(name, 'an address begins with https:// or http://')
}

/** "false" would else count as any other word, and show sign-in codes to strangers. */
function isOn(name: string): boolean | undefined {
  const value = told(name)
  if (value && !['0', '1'].includes(value)) refuse(name, 'it is 1 or 0')
  return value === undefined ? undefined : value === '1'
}

// Node takes a place that it doesn't know for Greenwich, without a word.
const isPlace = /^[A-Za-z_]+\/|^[A-Z][a-z]+$/.test(process.env.TZ ?? '')
const place = Intl.DateTimeFormat().resolvedOptions().timeZone
if (isPlace && (!place || place === 'Etc/Unknown')) refuse('TZ', 'there is no such place')

const port = portOf('POCKET_PORT', 5180)
const sitePort = portOf('POCKET_SITE_PORT', port + 1)
// As browsers name it: without a "/" at its end.
const siteUrl = new URL(addressOf('POCKET_SITE_URL', `http://localhost:${sitePort}`)).origin

/** Set by the environment; docs/settings.md names them. */
export const settings = {
  port,
  /** The web pages have a port, and with it an origin, of their own: none of them reaches the app's storage. */
  sitePort,
  site: {
    url: siteUrl,
    /** Pages of these may talk to the app; several stand with spaces between them. */
    trustedOrigins: told('POCKET_TRUSTED_ORIGINS') ?? siteUrl,
  },
  network: {
    /** Under which the server is reached besides localhost and its phones, as behind a proxy. */
    names: (process.env.POCKET_NAMES ?? '').split(' ').filter(Boolean),
    isBehindProxy: isOn('POCKET_PROXY') ?? false,
  },
  /** Where people get help. */
  contact: {
    mail: told('POCKET_CONTACT_MAIL') ?? 'hello@jiuduo.example',
    /** Behind the QR code of the contact page. */
    service: addressOf('POCKET_CONTACT_SERVICE', `${siteUrl}/tumo_app/index.html?mxredirect=/contact`),
    /** An outside service for questions and ideas. */
    feedback: addressOf('POCKET_FEEDBACK_SERVICE', `${siteUrl}/feedback`),
  },
  filings: {
    algorithm: process.env.POCKET_FILING_ALGORITHM ?? '',
    model: process.env.POCKET_FILING_MODEL ?? '',
    site: process.env.POCKET_FILING_SITE ?? '',
    page: addressOf('POCKET_FILING_PAGE', 'https://beian.miit.gov.cn/'),
  },
  dataFolder: told('POCKET_DATA') ?? fileURLToPath(new URL('../../data', import.meta.url)),
  /** The app shows what is only for developers. */
  debug: isOn('POCKET_DEBUG') ?? process.argv.includes('--dev'),
  /** Other companies are played: sign-in codes show, Alipay answers, another app vouches for anybody. */
  hasStandIns: isOn('POCKET_DEBUG') ?? true,
}
