import { spawn } from 'node:child_process'
import { existsSync, mkdtempSync, openSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { afterAll, expect, test, vi } from 'vitest'
import { takePort } from './listen'

const folder = mkdtempSync(join(tmpdir(), 'pocket-'))
afterAll(() => rmSync(folder, { recursive: true }))

function start(port: number, dataFolder: string, output: 'pipe' | number = 'pipe') {
  const main = fileURLToPath(new URL('main.ts', import.meta.url))
  const ports = { POCKET_PORT: String(port), POCKET_SITE_PORT: '0' }
  const server = spawn(process.execPath, ['--import', 'tsx', main], {
    env: { ...process.env, ...ports, POCKET_DATA: dataFolder },
    stdio: ['ignore', output, output],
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
    server.stdout?.on('data', (text) => String(text).includes('runs.') && runs())
  })
  for (const signal of ['SIGINT', 'SIGINT', 'SIGTERM'] as const) server.kill(signal)
  expect(await ended).toBe(0)
  expect(readdirSync(dataFolder).filter((name) => name.startsWith('book.db'))).toEqual(['book.db'])
})

test.runIf(existsSync('/dev/full'))('a server whose log finds no room on the disk goes on', async () => {
  const free = (await takePort(0)).answer(() => {})
  await free.stop()
  const { server, ended } = start(free.port, join(folder, 'without-log'), openSync('/dev/full', 'w'))
  const askForCode = (to: string) =>
    fetch(`http://localhost:${free.port}/sms/login/send`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ to }),
    })
  await vi.waitFor(() => askForCode('+8613800000001'), 60_000)
  for (const number of ['+8613800000002', '+8613800000003'])
    expect((await askForCode(number)).status).toBe(200)
  server.kill('SIGTERM')
  expect(await ended).toBe(0)
})
