import { readJsonBool, readJsonString } from '../../shared/json'
import { StoreBox, setStoreValue } from '../core/StoreBox'
import { readStoredRecord } from '../core/stores'

/** What the server tells every app before anything else: its keys, and whether it is a developer's server. */
export interface ServerSettings {
  debug: boolean
  rsaPublicKey: string
  /** 16 characters: key and start vector of bodies that travel under the shared key. */
  aesBodyKey: string
}

const box = new StoreBox('server.settings')
const ServerSettingsRecord = {
  fromJson: (json: Record<string, unknown>): ServerSettings => ({
    debug: readJsonBool(json, 'debug'),
    rsaPublicKey: readJsonString(json, 'rsaPublicKey'),
    aesBodyKey: readJsonString(json, 'aesBodyKey'),
  }),
}

let settings: ServerSettings = { debug: false, rsaPublicKey: '', aesBodyKey: '' }

export function serverSettings(): ServerSettings {
  return settings
}

/** Asks the server; without a connection the settings of the last start serve on. True when they changed. */
export async function loadServerSettings(): Promise<boolean> {
  const before = settings
  try {
    const reply = await fetch('/app_settings', { cache: 'no-store', signal: AbortSignal.timeout(5000) })
    settings = ServerSettingsRecord.fromJson(await reply.json())
    setStoreValue(settings, 'settings', box)
  } catch {
    settings = readStoredRecord(box, 'settings', ServerSettingsRecord) ?? settings
  }
  return settings.rsaPublicKey !== before.rsaPublicKey
}

/** For tests. */
export function setServerSettings(given: ServerSettings): void {
  settings = given
}
