import { mkdir, readdir, rm, stat, writeFile } from 'node:fs/promises'
import { dirname, join, relative } from 'node:path'
import type { PhoneReportTable } from '../../core/schema'
import { keptFor } from './store'

/** Of one user, and of all phones together on which nobody is signed in. */
const mostBytes = 50 * 1024 * 1024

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
  for (const log of (await storedLogs(folder)).reverse()) {
    size += log.size
    if (size > mostBytes) await rm(log.path, { force: true })
  }
  return relative(dirname(logsFolder), file)
}

const folderOf = (logsFolder: string, userId: number | null) =>
  join(logsFolder, userId === null ? 'signed-out' : `user-${userId}`)

export async function forgetLogsOf(logsFolder: string, userId: number): Promise<void> {
  await rm(folderOf(logsFolder, userId), { recursive: true, force: true })
}

export async function forgetOldLogs(logsFolder: string): Promise<void> {
  for (const { path, at } of await storedLogs(logsFolder))
    if (at < Date.now() - keptFor) await rm(path, { force: true })
}

/** In the order in which they came. */
async function storedLogs(folder: string) {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  const files = entries.filter((entry) => entry.isFile()).map((file) => join(file.parentPath, file.name))
  const logs = await Promise.all(
    files.map((path) =>
      stat(path).then(
        ({ size, mtimeMs: at }) => [{ path, size, at }],
        // It has just made room for another one.
        () => [],
      ),
    ),
  )
  return logs.flat().sort((one, other) => one.at - other.at)
}
