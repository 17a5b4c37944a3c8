import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { afterAll, expect, test, vi } from 'vitest'
import { HelperProcess } from './HelperProcess'

const folder = mkdtempSync(join(tmpdir(), 'pocket-helper-'))
afterAll(() => rmSync(folder, { recursive: true }))

const script = join(folder, 'echo.mjs')
writeFileSync(
  script,
  `process.on('message', (word) => {
    if (word === 'hang') return
    if (word === 'speak') console.error('in the file:\\u001b[2J')
    if (word !== 'die') process.send(process.pid)
    if (word !== 'live') setTimeout(() => process.exit(1))
  })
  for (const begin = Date.now(); Date.now() - begin < 600; );
  process.send('ready')`,
)
const isGone = (pid: number) => {
  try {
    return !process.kill(pid, 0)
  } catch {
    return true
  }
}

test('a process that has ended, at work or while it waited, is replaced by the next question', async () => {
  const helper = new HelperProcess<string, number>(pathToFileURL(script), { longest: 60_000 })
  const first = await helper.ask(1, 'answer, then end')
  await vi.waitFor(() => expect(isGone(first)).toBe(true))
  expect(await helper.ask(1, 'live')).not.toBe(first)
  await expect(helper.ask(1, 'die')).rejects.toThrow('the process ended')
  expect(await helper.ask(1, 'answer, then end')).toBeGreaterThan(0)
})

test('what a process says of a file is harmless in the terminal', async () => {
  const said = vi.spyOn(console, 'error').mockReturnValue()
  const helper = new HelperProcess<string, number>(pathToFileURL(script), { longest: 60_000 })
  await helper.ask(1, 'speak')
  await vi.waitFor(() => expect(said).toHaveBeenCalledWith('in the file:\\u001b[2J'))
  said.mockRestore()
})

test('a process that takes too long is ended; its start takes as long as it needs', async () => {
  // However long the machine takes, no time passes but this.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const helper = new HelperProcess<string, number>(pathToFileURL(script), { longest: 500 })
  const first = helper.ask(1, 'live')
  await vi.waitUntil(() => vi.getTimerCount() > 0)
  vi.advanceTimersByTime(50_000)
  expect(await first).toBeGreaterThan(0)
  vi.useRealTimers()
  await expect(helper.ask(1, 'hang')).rejects.toThrow('the process ended with SIGKILL')
})

test.runIf(process.platform === 'linux')(
  'where the machine runs out of memory a helper ends, and not the server',
  async () => {
    const helper = new HelperProcess<string, number>(pathToFileURL(script), { longest: 60_000 })
    const rankOf = (pid: number) => Number(readFileSync(`/proc/${pid}/oom_score`, 'utf8'))
    const pid = await helper.ask(1, 'live')
    await vi.waitFor(() => expect(rankOf(pid)).toBeGreaterThan(rankOf(process.pid)))
  },
)

test('two who are served at once have a process each, and the next one gets one of these', async () => {
  const helper = new HelperProcess<string, number>(pathToFileURL(script), { longest: 60_000, atOnce: 2 })
  const pids = await Promise.all([1, 2].map((userId) => helper.ask(userId, 'live')))
  expect(new Set(pids).size).toBe(2)
  expect(pids).toContain(await helper.ask(3, 'live'))
})

test('a process that takes too much memory is ended, whatever takes it', async () => {
  const script = join(folder, 'fill.mjs')
  const library = new URL('answerQuestions.ts', import.meta.url)
  writeFileSync(
    script,
    `import { answerQuestions } from '${library}'
    answerQuestions((megabytes) => {
      const all = Array.from({ length: megabytes }, () => Buffer.alloc(1024 * 1024, 1))
      // Whoever looks at it may come late.
      for (const begin = Date.now(); megabytes > 100 && Date.now() - begin < 10_000; );
      return all.length
    })`,
  )
  const limits = { longest: 60_000, memory: 150 }
  const helper = new HelperProcess<number, number>(pathToFileURL(script), limits)
  expect(await helper.ask(1, 10)).toBe(10)
  await expect(helper.ask(1, 400)).rejects.toThrow('the process ended with SIGKILL')
})
