import type { ChannelMethods } from '../bridge'
import { draftsFolder } from '../phoneFiles'

const openFolder = () => caches.open('phone.files')
/** Only a name: nothing is ever asked for under it. */
const addressOf = (path: string) => `/phone-files/${encodeURIComponent(path)}`

const liesIn = (parent: string, { url }: Request) =>
  decodeURIComponent(url).includes(`/phone-files/${parent}/`)

const storedAt = 'x-stored-at'
const keptFor = 24 * 60 * 60 * 1000
const pauseBeforeCleaning = 10_000

/** The temporary files of the phone. All its windows see them, also after a reload. */
export async function writeFile(path: string, content: Blob): Promise<void> {
  const headers = { [storedAt]: String(Date.now()) }
  await (await openFolder()).put(addressOf(path), new Response(content, { headers }))
}

/** They stay for a day, save for those of drafts. The start has more urgent things to do. */
export function removeOldFilesLater(): void {
  setTimeout(() => void removeTemporary(keptFor).catch(() => {}), pauseBeforeCleaning)
}

async function removeTemporary(age = 0): Promise<void> {
  const folder = await openFolder()
  for (const address of await folder.keys()) {
    if (liesIn(draftsFolder, address)) continue
    const file = await folder.match(address)
    if (Number(file?.headers.get(storedAt)) <= Date.now() - age) await folder.delete(address)
  }
}

async function removeFolder(path: string): Promise<void> {
  const folder = await openFolder()
  const files = (await folder.keys()).filter((address) => liesIn(path, address))
  await Promise.all(files.map((address) => folder.delete(address)))
}

export async function readFile(path: string): Promise<File> {
  const found = await (await openFolder()).match(addressOf(path))
  if (!found) throw new Error(`the phone has no file "${path}"`)
  const content = await found.blob()
  return new File([content], path.replace(/^.*\//, ''), { type: content.type })
}

export const filesChannel: ChannelMethods = {
  write: ({ path, content }: { path: string; content: Blob }) => writeFile(path, content),
  read: readFile,
  remove: async (path: string) => void (await (await openFolder()).delete(addressOf(path))),
  removeFolder,
  removeTemporary: () => removeTemporary(),
}
