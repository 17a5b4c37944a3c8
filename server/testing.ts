import { rmSync } from 'node:fs'
import { dirname } from 'node:path'
import { createServer, openServices } from './app'
import { type DueWork, doDue } from './core/everyMinute'
import { createPair } from './features/match/store'
import { listen, takePort } from './listen'

/** A server of its own for a test: real HTTP, a database in memory. */
export async function startTestServer({
  dataFolder = null as string | null,
  hasStandIns = true,
  names = [] as string[],
  isBehindProxy = false,
} = {}) {
  const site = { url: 'http://site.test', trustedOrigins: 'http://site.test' }
  const contact = { mail: 'help@pocket.test', service: 'http://site.test/contact', feedback: '' }
  const filings = { algorithm: '', model: '', site: '', page: '' }
  const services = await openServices({
    dataFolder,
    debug: true,
    hasStandIns,
    site,
    contact,
    filings,
    network: { names, isBehindProxy },
    log: () => {},
  })
  const { app, api } = createServer(services)
  api.refuseTheRest('*')
  const running = await listen(services, app, await takePort(0))
  const address = `http://127.0.0.1:${running.port}`

  async function stop() {
    await running.stop()
    if (!dataFolder) rmSync(dirname(services.filesFolder), { recursive: true })
  }

  async function call(
    method: string,
    path: string,
    { token = '', body = undefined as unknown, headers = {} } = {},
  ) {
    const response = await fetch(address + path, {
      method,
      headers: { ...(token && { Authorization: `Bearer ${token}` }), ...headers },
      body: body === undefined ? undefined : typeof body === 'string' ? body : JSON.stringify(body),
    })
    return (await response.json()) as { code: number; data: unknown; msg: string }
  }

  let people = 0
  const phoneOf = (number: number) => `+8613800${String(number).padStart(6, '0')}`

  /** Somebody who has signed in. */
  async function aPerson(phone = phoneOf(++people)) {
    const { data: code } = await call('POST', '/sms/login/send', { body: { to: phone } })
    const { data } = await call('POST', '/login/phone', { body: { Phone: phone, PhoneCode: code } })
    const [{ ID: id, Token: token }] = data as [{ ID: number; Token: string }]
    const send = async <Data = Record<string, unknown>>(
      method: string,
      path: string,
      body?: unknown,
      headers = {},
    ) => (await call(method, path, { token, body, headers })) as { code: number; data: Data; msg: string }
    /** As an app does that has just been started. Gives the lines as they come, without the heartbeat. */
    async function openChat(query = '') {
      const { data: account } = await send('POST', '/api/user/im/register')
      const credential = `${account.im_name}:${account.im_token}`
      const ended = new AbortController()
      const headers = { Authorization: `Bearer ${credential}` }
      const stream = await fetch(`${address}/live${query}`, { headers, signal: ended.signal })
      return { credential, lines: linesOf(stream), close: () => ended.abort() }
    }
    return { id, token, phone, send, openChat }
  }

  async function aPair() {
    const anna = await aPerson()
    const ben = await aPerson()
    await services.db.transaction().execute((change) => createPair(change, anna.id, ben.id))
    return { anna, ben }
  }

  /** Does what is due at such a time. Fails in the end when some of it did. */
  async function due(work: DueWork, now: string) {
    const failures: string[] = []
    const change = (make: Parameters<typeof api.change>[0]) => api.change(make)
    await doDue({ db: services.db, change, log: (line) => failures.push(line) }, 'due', work, now)
    if (failures.length > 0) throw new Error(failures.join('\n'))
  }

  return { ...running, stop, services, api, address, call, aPerson, aPair, due }
}
export type TestServer = Awaited<ReturnType<typeof startTestServer>>
export type Person = Awaited<ReturnType<TestServer['aPerson']>>

async function* linesOf({ body }: Response) {
  let rest = ''
  for await (const piece of body?.pipeThrough(new TextDecoderStream()) ?? []) {
    const lines = (rest + piece).split('\n')
    rest = lines.pop() ?? ''
    for (const line of lines) if (line) yield JSON.parse(line) as Record<string, unknown>
  }
}

/** The next command message, whatever else comes before. */
export async function nextCommand(lines: AsyncIterator<Record<string, unknown>>) {
  for (;;) {
    const { value, done } = await lines.next()
    if (done) throw new Error('the connection has ended')
    if (typeof value.text === 'string') return JSON.parse(value.text)
  }
}

/** µs of the processor: on a busy machine all takes long. */
export function spent(): number {
  const { user, system } = process.cpuUsage()
  return user + system
}

/** µs of the processor that some work takes. */
export async function costOf(work: () => Promise<unknown>): Promise<number> {
  const begin = spent()
  await work()
  return spent() - begin
}

/** What each costs at best. They take turns, as a busy machine needs more for a while, whatever it does. */
export async function leastOfEach(...costs: (() => Promise<number>)[]): Promise<number[]> {
  const least = costs.map(() => Number.POSITIVE_INFINITY)
  for (let tries = 0; tries < 4; tries += 1)
    for (const [place, cost] of costs.entries()) least[place] = Math.min(least[place] ?? 0, await cost())
  return least
}

/** What the app sends for a bill. */
export function aBill(changes: Record<string, unknown> = {}) {
  return {
    date: '2026-12-05',
    flow_time: '2026-12-05 09:07',
    amount: 1250,
    amount_user: null,
    amount_type: '餐饮',
    amount_type_id: 1,
    flow_type: 'expense',
    ...changes,
  }
}
