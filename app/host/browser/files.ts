import type { ChannelMethods } from '../bridge'

const openFolder = () => caches.open('phone.files')
/** Only a name: nothing is ever asked for under it. */
const addressOf = (path: string) => `/phone-files/${encodeURIComponent(path)}`

/** The files of the phone. All its windows see them, also after a reload. */
export async function writeFile(path: string, content: Blob): Promise<void> {
  await (await openFolder()).put(addressOf(path), new Response(content))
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
}
