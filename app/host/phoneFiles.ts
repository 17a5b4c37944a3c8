import { generateCompactUuid } from '../../shared/records/message'
import { host } from './bridge'

/** Puts a file where the phone and other pages find it by its path. Each has a folder of its own. */
export async function keepPhoneFile(file: File): Promise<string> {
  const name = file.name.replace(/^.*[\\/]/, '')
  const path = `/tmp/${generateCompactUuid()}/${name}`
  await host.invoke('files', 'write', { path, file })
  return path
}

export async function removePhoneFile(path: string): Promise<void> {
  await host.invoke('files', 'remove', path)
}
