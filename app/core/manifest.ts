import { Filings } from '../../shared/records/filings'
import { VendorKeys } from '../../shared/records/vendorKeys'
import { getStoreValue, hasStoreValue, StoreBox, setStoreValue } from './StoreBox'
import { lookupService } from './serviceRegistry'
import { single } from './single'

type Leaf = string | number | boolean
type ManifestSection = { [key: string]: Leaf | ManifestSection }

const box = new StoreBox('manifest')

/** What the running server says of itself; it gives this at the app's start, the build knows none of it. */
interface BuildSettings {
  /** Where app and server are reached, without a slash at the end. */
  origin: string
  debug: boolean
  /** Where the web pages stand; beside the app unless told. */
  siteUrl?: string
  /** Whose web pages may talk to the app, with spaces between them; those of the site unless told. */
  trustedOrigins?: string
  /** Where people get help: a mail address, and the page behind the QR code. */
  contactMail?: string
  contactService?: string
  /** Where people write to the makers outside the app. */
  feedbackService?: string
  filings?: Filings
  /** Whom the chat bot mentions when logs have come. */
  botMention?: string
  vendorKeys?: VendorKeys
}

const xiaomiAppId = '2882303761530274816'

/** The configuration of this build: one section per service. */
function buildManifest({ origin, debug, ...web }: BuildSettings): ManifestSection {
  const { hostname } = new URL(origin)
  const siteUrl = web.siteUrl || origin
  const keys = web.vendorKeys ?? VendorKeys.fromJson({})
  return {
    biz: 'fenmo',
    debug,
    fenmoVer: 1,
    im: {
      url: origin,
      app_key: '9261470385930264#fenmo',
      push: {
        mi_app_id: xiaomiAppId,
        mi_app_key: keys.xiaomi,
        oppo_app_key: keys.oppo,
        oppo_app_secret: keys.oppoSecret,
      },
    },
    api: { url: origin, encrypt: 'rsa', cmgoUrl: origin },
    applink: { scheme: 'fenmo://' },
    online: { url: origin, interval: debug ? 0 : 10, biz: 'fenmo' },
    morvantix: {
      report_url: `${origin}/statistic/poke?biz=fenmo`,
      expired_time: 2592000,
      report_count: 50,
      report_interval: 1000,
      file_maxsize: 1048576,
      report_retry_interval: 3,
    },
    redivi: {
      event_url: `${origin}/api/v2/poke/events`,
      user_url: `${origin}/api/v2/poke/users`,
      url: `${origin}/api`,
      aes: true,
    },
    rtl: { url: hostname },
    bugly: { android: '4f1c9e07b2', ios: 'a83d5026fe' },
    umeng: {
      ios: { appKey: keys.umengIos, pushKey: '' },
      android: { appKey: keys.umengAndroid, pushKey: '' },
    },
    tencent: {
      appId: '1106284935',
      universal: `${siteUrl}/qq_conn/1106284935`,
      manifest: { TENCENT_APPID: 'tencent1106284935' },
    },
    wechat: {
      android: { appId: 'wx5b0e83c1f7a42d96' },
      ios: { appId: 'wx5b0e83c1f7a42d96', universal: `${siteUrl}/fenmo/` },
    },
    push: {
      url: origin,
      android: {
        manifest: {
          JPUSH_PKGNAME: 'app.fenmo',
          MI_APP_KEY: keys.xiaomi,
          MI_APP_ID: xiaomiAppId,
          VIVO_APPKEY: keys.vivo,
          VIVO_APPID: '105713846',
          OPPO_APPKEY: keys.oppo,
          OPPO_APPID: 'OP-30957214',
          OPPO_APPSECRET: keys.oppoSecret,
          HONOR_PUSH_APPID: '104582937',
          HONOR_APPID: '104582937',
        },
      },
    },
    sop: { url: origin, interval: 1, biz: 'fenmo' },
    web: {
      url: `${siteUrl}/tumo_app`,
      testUrl: `${siteUrl}/testtumo_app`,
      mapUrl: `${siteUrl}/tumo_h5_map`,
      trustedOrigins: web.trustedOrigins || siteUrl,
    },
    contact: {
      mail: web.contactMail ?? '',
      service: web.contactService ?? '',
      feedback: web.feedbackService ?? '',
    },
    filings: web.filings ?? Filings.fromJson({}),
    pay: { host: `pay.${new URL(siteUrl).host}`, referer: hostname },
    upgrade: { url: origin, interval: 10, biz: 'fenmo' },
    mx_login: { url: origin, biz: 'fenmo' },
    sms: { host: hostname },
    logger: { webhook: '', atUser: web.botMention ?? '' },
    mxas: { url: `${origin}/` },
    abtest: { url: origin },
    ad: {
      appId: 'a67c41f0d92e5b',
      appKey: 'a3f08d6c15be94e27a01c5d8f3b629e74',
      keyword: '5c1e90b7f4a82d63e07b9f15ac48d236',
      userId: 'u5d20e8b7f3c16',
      splash: 'b67c4207a1e93d',
      interstitial: 'b67c421d5f08ae',
      interstitialHomeScene: 'f67c42e60b9d31',
      rewarded: 'b67c4233c7e01f',
      rewardedDefaultScene: 'f67c42f18a5c70',
      rewardedSample: 'b67c424ab6d925',
      rewardedPointsScene: 'f67c430294e7bd',
      rewardedWelfareScene: 'f67c4313fd206a',
      rewardedHabitScene: 'f67c43247e9c58',
    },
    sso: { android: { auth: '' }, ios: { auth: '' } },
    cos: {
      referer: hostname,
      url: origin,
      upload_host: hostname,
      bucket_name: 'fenmo-1306284935',
      bucket_region: 'ap-shanghai',
    },
    risk: { url: origin, encrypt: 'aes' },
    tt: { report_url: `${origin}/mxops/api/apm/ingest/bulk`, aes: false },
  }
}

/** Every leaf with its path: "api/url", "push/android/manifest/MI_APP_KEY". */
export function flattenManifest(section: ManifestSection, prefix = ''): [path: string, value: Leaf][] {
  if (section['@serialize'] === true) return [[prefix, JSON.stringify(section)]]
  return Object.entries(section).flatMap(([key, value]): [string, Leaf][] => {
    const path = prefix ? `${prefix}/${key}` : key
    if (typeof value === 'object' && value !== null && !Array.isArray(value))
      return flattenManifest(value, path)
    if (!['string', 'number', 'boolean'].includes(typeof value)) {
      throw new TypeError(`Manifest value illegal:path:${path} ---value:${value}`)
    }
    return [[path, value as Leaf]]
  })
}

let settings: BuildSettings | null = null

/** Before the first read of a run, and again when the server tells others. */
export function setBuildSettings(given: BuildSettings): void {
  settings = given
}

/** Made known by the last package: nobody reads the manifest before all of them have been set up. */
export class ManifestRegistration {}

const written = single((): { settings?: BuildSettings } => ({}))

/** Writes this build's values into their box before they are first read. */
function openManifest(): StoreBox {
  if (settings && written().settings === settings) return box
  lookupService(ManifestRegistration)
  if (!settings) throw new Error('the manifest is read before the server gave its settings')
  for (const [path, value] of flattenManifest(buildManifest(settings))) setStoreValue(value, path, box)
  written().settings = settings
  return box
}

type Kind<Value> = Value extends string ? string : Value extends number ? number : boolean

/** The value under a path when the manifest has it. The first argument names the kind: '', 0 or false. */
export function readManifestValueOrNull<Value extends Leaf>(kind: Value, path: string): Kind<Value> | null {
  return hasStoreValue(path, openManifest()) ? (getStoreValue<unknown>(kind, path, box) as Kind<Value>) : null
}

/** A missing path is a mistake in the code that asks. */
export function readManifestValue<Value extends Leaf>(kind: Value, path: string): Kind<Value> {
  const value = readManifestValueOrNull(kind, path)
  if (value === null) throw new Error(`the manifest has no "${path}"`)
  return value
}

export function manifestValue(path: string): string {
  return readManifestValue('', path)
}

export function isDebugEnabled(): boolean {
  return readManifestValue(false, 'debug')
}
