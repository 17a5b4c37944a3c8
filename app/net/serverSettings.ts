import { readJsonBool, readJsonString } from '../../shared/json'
import { StoreBox, setStoreValue } from '../core/StoreBox'
import { readStoredRecord } from '../core/stores'
import { offline } from '../host/browser/connectivity'

/** What the server tells every app before anything else: its keys, and whether it is a developer's server. */
export interface ServerSettings {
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
  }),
}

let settings: ServerSettings = ServerSettingsRecord.fromJson({})

export function serverSettings(): ServerSettings {
  return settings
}

/** Asks the server; without a connection the settings of the last start serve on. */
export async function loadServerSettings(): Promise<void> {
  try {
    if (offline.value) throw new Error('no connection')
    const reply = await fetch('/app_settings', { cache: 'no-store', signal: AbortSignal.timeout(5000) })
    settings = ServerSettingsRecord.fromJson(await reply.json())
    setStoreValue(settings, 'settings', box)
  } catch {
    settings = readStoredRecord(box, 'settings', ServerSettingsRecord) ?? settings
  }
}

/** Nothing works before the server was reached once: the first start waits for it behind the start picture. */
export async function waitForServerSettings(): Promise<void> {
  for (;;) {
    await loadServerSettings()
    if (settings.rsaPublicKey) return
    await new Promise((done) => setTimeout(done, 1000))
  }
}

/** For tests. */
export function setServerSettings(given: Partial<ServerSettings>): void {
  settings = ServerSettingsRecord.fromJson(given)
}
