import { bytesFromBase64 } from '../../shared/base64'
import { generateCompactUuid } from '../../shared/records/message'
import { getLogger } from '../core/log'
import { host } from './bridge'

/** Puts a file where the phone and other pages find it by its path. Each has a folder of its own unless told. */
export async function keepPhoneFile(
  content: Blob,
  name: string,
  folder = `/tmp/${generateCompactUuid()}`,
): Promise<string> {
  const bareName = name.replace(/^.*[\\/]/s, '').replace(/^\.*$/, 'file')
  const path = `${folder}/${bareName}`
  await host.invoke('files', 'write', { path, content })
  return path
}

/** Temporary files go after a day. Those of a draft stay until somebody removes them. */
export const draftsFolder = '/drafts'

export const keepDraftFile = (file: File) =>
  keepPhoneFile(file, file.name, `${draftsFolder}/${generateCompactUuid()}`)

export const readPhoneFile = (path: string) => host.invoke<File>('files', 'read', path)

export async function removePhoneFile(path: string): Promise<void> {
  await host.invoke('files', 'remove', path)
}

/** With all that lies in it. */
export async function removePhoneFolder(path: string): Promise<void> {
  await host.invoke('files', 'removeFolder', path)
}

/** All but drafts: what was exported, recorded or chosen. Never fails: a sign-out goes on. */
export async function removeTemporaryFiles(): Promise<void> {
  await host
    .invoke('files', 'removeTemporary')
    .catch((error) => getLogger('Host').severe(`temporary files stay: ${error}`, error))
}

/** Copies a file that another app shares. Its name comes from there too, and counts as a name alone. */
export async function readContentUriFile(uri: string): Promise<string> {
  if (!uri.startsWith('content://')) throw new Error('URI 格式无效')
  const content = await host.invoke<string | null>('content_resolver', 'getFileData', { uri })
  if (!content) throw new Error('无法获取文件数据')
  return keepPhoneFile(new Blob([bytesFromBase64(content)]), decodeURIComponent(new URL(uri).pathname))
}
