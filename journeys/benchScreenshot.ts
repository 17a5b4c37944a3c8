import { execFileSync, fork } from 'node:child_process'
import { once } from 'node:events'
import { fileURLToPath } from 'node:url'

const pathOf = (relative: string) => fileURLToPath(new URL(relative, import.meta.url))

/** One screenshot in the process that reads them: with its start, and after that; then the memory that it holds. */
export async function measureScreenshot(): Promise<{ first: number; next: number; megabytes: number }> {
  const reader = fork(pathOf('../server/features/capture/pictureReader.ts'), {
    execArgv: ['--import', 'tsx'],
  })
  const read = async () => {
    const start = performance.now()
    reader.send(pathOf('../samples/screenshots/wechat-1.png'))
    await once(reader, 'message')
    return performance.now() - start
  }
  const [first, next] = [await read(), await read()]
  const kilobytes = Number(execFileSync('ps', ['-o', 'rss=', '-p', String(reader.pid)]))
  reader.disconnect()
  return { first, next, megabytes: kilobytes / 1024 }
}
