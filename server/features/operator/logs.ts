import { mkdir, readdir, rm, stat, writeFile } from 'node:fs/promises'
import { dirname, join, relative } from 'node:path'
import type { PhoneReportTable } from '../../core/schema'
import { keptFor } from './store'

/** Of one user, and of all phones together on which nobody is signed in. */
const mostBytes = 50 * 1024 * 1024
/** Few enough to look at all of them each time. */
const mostLogs = 200

type Report = Pick<PhoneReportTable, 'id' | 'user_id' | 'device_id'>

/**
 * Logs are long and come whenever a phone likes: they lie beside the book, and the oldest make room. Gives the place
 * in the data folder.
 */
export async function keepLog(logsFolder: string, report: Report, text: string): Promise<string> {
  const folder = folderOf(logsFolder, report.user_id)
  await mkdir(folder, { recursive: true })
  const file = join(folder, `${report.device_id}_${report.id}.txt`.replace(/[^\w.-]/g, '_'))
  await writeFile(file, text)
  let size = 0
  for (const [index, log] of (await storedLogs(folder)).reverse().entries()) {
    size += log.size
    if (size > mostBytes || index >= mostLogs) await rm(log.path, { force: true })
  }
  return relative(dirname(logsFolder), file)
}

const folderOf = (logsFolder: string, userId: number | null) =>
  join(logsFolder, userId === null ? 'signed-out' : `user-${userId}`)

export async function forgetLogsOf(logsFolder: string, userId: number): Promise<void> {
  await rm(folderOf(logsFolder, userId), { recursive: true, force: true })
}

export async function forgetOldLogs(logsFolder: string): Promise<void> {
  for (const folder of await readdir(logsFolder))
    for (const { path, at } of await storedLogs(join(logsFolder, folder)))
      if (at < Date.now() - keptFor) await rm(path, { force: true })
}

/** In the order in which they came. One after another: others needn't wait for a folder that is full of them. */
async function storedLogs(folder: string) {
  const logs: { path: string; size: number; at: number }[] = []
  for (const name of await readdir(folder)) {
    const path = join(folder, name)
    // It may just have made room for another one.
    const found = await stat(path).catch(() => null)
    if (found) logs.push({ path, size: found.size, at: found.mtimeMs })
  }
  return logs.sort((one, other) => one.at - other.at)
}
