import { isJsonObject, readJsonString } from '../../shared/json'
import { getLogger } from '../core/log'
import { onlineConfigBox } from '../core/onlineConfig'
import {
  getStoreValue,
  readStoreJsonMap,
  removeStoreValue,
  StoreBox,
  setStoreValue,
  storedKeys,
} from '../core/StoreBox'
import { deviceInfoBox } from '../core/stores'
import { host } from './bridge'
import { deviceIdService } from './DeviceIdService'
import { plainFetch } from './network'

const channel = 'mx_oaid'
const log = getLogger('MXOaid')

/** Asks the phone for its advertising ids. It gives them only for a certificate, which the server has. */
export async function syncOaid(): Promise<void> {
  const given = getStoreValue('', 'oaid_certificate', onlineConfigBox)
  if (!given) {
    log.info('服务器没有配置OAID 证书，不支持使用~')
    return
  }
  const oaidCert = given.startsWith('http') ? await downloadCertificate(given) : given
  if (!oaidCert) return
  host.handle(channel, takeDeviceIds)
  await host.invoke(channel, 'syncOaid', { oaidCert })
}

function takeDeviceIds(method: string, ids: unknown): void {
  if (method !== 'syncOaidResult' || !isJsonObject(ids)) return
  const [oaid, vaid, adid] = ['oaid', 'vaid', 'adid'].map((key) => readJsonString(ids, key))
  for (const [key, id] of Object.entries({ oaid, vaid, adid })) setStoreValue(id, key, deviceInfoBox())
  log.info(`{oaid: ${oaid}, aaid: ${adid}, vaid: ${vaid}}`)
  deviceIdService().idsAreReady()
}

/** By their addresses. */
const oaidFileCache = new StoreBox('oaid_cache')
const mostFiles = 20
const longestDownload = 3000
const validFor = 365 * 24 * 60 * 60 * 1000

/** One download serves for a year, unless there was nothing in it. */
async function downloadCertificate(address: string): Promise<string> {
  const { text, at } = readStoreJsonMap(oaidFileCache, address)
  if (typeof text === 'string' && text && Date.now() - Number(at) < validFor) return text
  // The start waits for it.
  const reply = await plainFetch(address, { signal: AbortSignal.timeout(longestDownload) })
  if (!reply.ok) throw new Error(`the certificate can't be downloaded: status ${reply.status}`)
  const certificate = await reply.text()
  if (certificate) keepCertificate(address, certificate)
  return certificate
}

function keepCertificate(address: string, text: string): void {
  setStoreValue({ text, at: Date.now() }, address, oaidFileCache)
  const downloadedAt = (file: string) => Number(readStoreJsonMap(oaidFileCache, file).at)
  const newestFirst = storedKeys(oaidFileCache).sort((one, other) => downloadedAt(other) - downloadedAt(one))
  for (const file of newestFirst.slice(mostFiles)) removeStoreValue(file, oaidFileCache)
}
