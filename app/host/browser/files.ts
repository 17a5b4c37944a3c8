import type { ChannelMethods } from '../bridge'

const openFolder = () => caches.open('phone.files')
/** Only a name: nothing is ever asked for under it. */
const addressOf = (path: string) => `/phone-files/${encodeURIComponent(path)}`

/** The files of the phone. All its windows see them, also after a reload. */
export async function writeFile(path: string, file: File): Promise<void> {
  await (await openFolder()).put(addressOf(path), new Response(file))
}

export async function readFile(path: string): Promise<File> {
  const found = await (await openFolder()).match(addressOf(path))
  if (!found) throw new Error(`the phone has no file "${path}"`)
  const content = await found.blob()
  return new File([content], path.replace(/^.*\//, ''), { type: content.type })
}

export const filesChannel: ChannelMethods = {
  write: ({ path, file }: { path: string; file: File }) => writeFile(path, file),
  read: readFile,
  remove: async (path: string) => void (await (await openFolder()).delete(addressOf(path))),
}
