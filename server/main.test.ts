import { spawn } from 'node:child_process'
import { existsSync, mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { afterAll, expect, test, vi } from 'vitest'
import { takePort } from './listen'

// On a busy machine a start takes many times as long.
vi.setConfig({ testTimeout: 120_000 })
const folder = mkdtempSync(join(tmpdir(), 'pocket-'))
afterAll(() => rmSync(folder, { recursive: true }))

function start(port: number, dataFolder: string) {
  const main = fileURLToPath(new URL('main.ts', import.meta.url))
  const ports = { POCKET_PORT: String(port), POCKET_SITE_PORT: '0' }
  const server = spawn(process.execPath, ['--import', 'tsx', main], {
    env: { ...process.env, ...ports, POCKET_DATA: dataFolder },
  })
  const ended = new Promise((end) => server.on('exit', (code, signal) => end(signal ?? code)))
  return { server, ended }
}

test('a second server by mistake leaves the data of the first one alone', async () => {
  const port = await takePort(0)
  const running = port.answer(() => {})
  const dataFolder = join(folder, 'of-the-first')
  expect(await start(running.port, dataFolder).ended).toBe(1)
  expect(existsSync(dataFolder)).toBe(false)
  await running.stop()
})

test('a server that is told to stop, also several times, closes its book', async () => {
  const dataFolder = join(folder, 'closed')
  const { server, ended } = start(0, dataFolder)
  await new Promise<void>((runs) => {
    server.stdout.on('data', (text) => String(text).includes('runs.') && runs())
  })
  for (const signal of ['SIGINT', 'SIGINT', 'SIGTERM'] as const) server.kill(signal)
  expect(await ended).toBe(0)
  expect(readdirSync(dataFolder).filter((name) => name.startsWith('book.db'))).toEqual(['book.db'])
})
