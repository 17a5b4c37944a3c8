import { execFileSync, fork } from 'node:child_process'
import { once } from 'node:events'
import { fileURLToPath } from 'node:url'
import type { PictureQuestion } from '../server/features/capture/pictureReader'
import { currencyOf } from '../server/features/match/currencies'

const pathOf = (relative: string) => fileURLToPath(new URL(relative, import.meta.url))

/** One screenshot in the process that reads them: with its start, and after that; then the memory that it holds. */
export async function measureScreenshot(): Promise<{ first: number; next: number; megabytes: number }> {
  const reader = fork(pathOf('../server/features/capture/pictureReader.ts'), {
    execArgv: ['--import', 'tsx'],
  })
  const question: PictureQuestion = {
    path: pathOf('../samples/screenshots/wechat-1.png'),
    day: '2026-12-31',
    currency: currencyOf(undefined),
  }
  const read = async () => {
    const start = performance.now()
    reader.send(question)
    await once(reader, 'message')
    return performance.now() - start
  }
  const [first, next] = [await read(), await read()]
  const kilobytes = Number(execFileSync('ps', ['-o', 'rss=', '-p', String(reader.pid)]))
  reader.disconnect()
  return { first, next, megabytes: kilobytes / 1024 }
}
