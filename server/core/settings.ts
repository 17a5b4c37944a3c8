import { fileURLToPath } from 'node:url'

const { POCKET_PORT = '5180', POCKET_SITE_PORT, POCKET_DATA, POCKET_DEBUG } = process.env
const port = Number(POCKET_PORT)
const sitePort = Number(POCKET_SITE_PORT ?? port + 1)
// As browsers name it: without a "/" at its end.
const siteUrl = new URL(process.env.POCKET_SITE_URL ?? `http://localhost:${sitePort}`).origin

/** Set by the environment; docs/settings.md names them. */
export const settings = {
  port,
  /** The web pages have a port, and with it an origin, of their own: none of them reaches the app's storage. */
  sitePort,
  site: {
    url: siteUrl,
    /** Pages of these may talk to the app; several stand with spaces between them. */
    trustedOrigins: process.env.POCKET_TRUSTED_ORIGINS ?? siteUrl,
  },
  network: {
    /** Under which the server is reached besides localhost and its phones, as behind a proxy. */
    names: (process.env.POCKET_NAMES ?? '').split(' ').filter(Boolean),
    isBehindProxy: process.env.POCKET_PROXY === '1',
  },
  /** Where people get help. */
  contact: {
    mail: process.env.POCKET_CONTACT_MAIL ?? 'hello@jiuduo.example',
    /** Behind the QR code of the contact page. */
    service: process.env.POCKET_CONTACT_SERVICE ?? `${siteUrl}/tumo_app/index.html?mxredirect=/contact`,
    /** An outside service for questions and ideas. */
    feedback: process.env.POCKET_FEEDBACK_SERVICE ?? `${siteUrl}/feedback`,
  },
  filings: {
    algorithm: process.env.POCKET_FILING_ALGORITHM ?? '',
    model: process.env.POCKET_FILING_MODEL ?? '',
    site: process.env.POCKET_FILING_SITE ?? '',
    page: process.env.POCKET_FILING_PAGE ?? 'https://beian.miit.gov.cn/',
  },
  dataFolder: POCKET_DATA ?? fileURLToPath(new URL('../../data', import.meta.url)),
  /** The app shows what is only for developers. */
  debug: POCKET_DEBUG ? POCKET_DEBUG !== '0' : process.argv.includes('--dev'),
  /** Other companies are played: sign-in codes show, Alipay answers, another app vouches for anybody. */
  hasStandIns: POCKET_DEBUG !== '0',
}
