import { readJsonBool, readJsonMap, readJsonString } from '../../shared/json'
import { Filings } from '../../shared/records/filings'
import { VendorKeys } from '../../shared/records/vendorKeys'
import { pause } from '../core/pause'
import { StoreBox, setStoreValue } from '../core/StoreBox'
import { readStoredRecord } from '../core/stores'
import { plainFetch } from '../host/network'

/** What the server tells every app before anything else: its keys, and whether the app shows what is for developers. */
interface ServerSettings {
  debug: boolean
  rsaPublicKey: string
  /** 16 characters: key and start vector of bodies that travel under the shared key. */
  aesBodyKey: string
  /** Where the web pages stand that the app shows. */
  siteUrl: string
  /** Whose pages may talk to the app, with spaces between them. */
  trustedOrigins: string
  /** Where people get help: a mail address, and the page behind the QR code. */
  contactMail: string
  contactService: string
  feedbackService: string
  filings: Filings
  /** Whom the chat bot mentions when logs have come. */
  botMention: string
  vendorKeys: VendorKeys
}

const box = new StoreBox('server.settings')
const ServerSettingsRecord = {
  fromJson: (json: Record<string, unknown>): ServerSettings => ({
    debug: readJsonBool(json, 'debug'),
    rsaPublicKey: readJsonString(json, 'rsaPublicKey'),
    aesBodyKey: readJsonString(json, 'aesBodyKey'),
    siteUrl: readJsonString(json, 'siteUrl'),
    trustedOrigins: readJsonString(json, 'trustedOrigins'),
    contactMail: readJsonString(json, 'contactMail'),
    contactService: readJsonString(json, 'contactService'),
    feedbackService: readJsonString(json, 'feedbackService'),
    filings: Filings.fromJson(readJsonMap(json, 'filings')),
    botMention: readJsonString(json, 'botMention'),
    vendorKeys: VendorKeys.fromJson(readJsonMap(json, 'vendorKeys')),
  }),
}

let settings: ServerSettings = ServerSettingsRecord.fromJson({})

export function serverSettings(): ServerSettings {
  return settings
}

const keptSettings = () => readStoredRecord(box, 'settings', ServerSettingsRecord)

/** Asks the server; without a connection the settings of the last start serve on. */
export async function loadServerSettings(): Promise<void> {
  try {
    const reply = await plainFetch('/app_settings', { cache: 'no-store', signal: AbortSignal.timeout(5000) })
    const told = ServerSettingsRecord.fromJson(await reply.json())
    if (!reply.ok || !told.rsaPublicKey || !told.aesBodyKey) throw new Error('somebody else has answered')
    settings = told
    setStoreValue(settings, 'settings', box)
  } catch {
    settings = keptSettings() ?? settings
  }
}

/**
 * Hands over the settings of the last start at once, and the server's as soon as they come. Nothing works before the
 * server was reached once: the first start waits for it behind the start picture.
 */
export async function followServerSettings(use: (settings: ServerSettings) => void): Promise<void> {
  settings = keptSettings() ?? settings
  if (settings.rsaPublicKey) {
    const kept = JSON.stringify(settings)
    void loadServerSettings().then(() => JSON.stringify(settings) !== kept && use(settings))
    use(settings)
    return
  }
  while (!settings.rsaPublicKey) {
    await loadServerSettings()
    if (!settings.rsaPublicKey) await pause(1000)
  }
  use(settings)
}

/** For tests. */
export function setServerSettings(given: Partial<ServerSettings>): void {
  settings = ServerSettingsRecord.fromJson(given)
}
