import Sqlite from 'better-sqlite3'
import { CompiledQuery, sql } from 'kysely'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { z } from 'zod'
import { contentsFor } from './contentsFor'
import { Api } from './core/Api'
import { answerWaiting } from './features/chat/answers'
import { pushMessages } from './features/chat/pushMessages'
import { createPair } from './features/match/store'
import { loadSampleData } from './samples/sampleData'
import { type Person, startTestServer, type TestServer } from './testing'

/** As a feature has registered it. */
type Route = [method: string, path: string, schemas: { body?: z.ZodType; query?: z.ZodType }]

const secret = '只有我们两个知道'
/** Of wishes, plans, messages and all else that the sample pair has. */
const ids = [2, 4, 12]
const odd = [0, -1, 2 ** 53 - 1, '', '1 OR 1=1\0', '2027-02-30', '9999-12-31', 'x'.repeat(100_000), [], {}]

/** What ends something comes last, and the sign-in at the very end. */
const lastCalls = ['DELETE', 'DELETE /api/match', 'DELETE /api/user', 'POST /logout']
const placeOf = ([method, path]: Route) =>
  Math.max(lastCalls.indexOf(method), lastCalls.indexOf(`${method} ${path}`))

let server: TestServer
const prepared = vi.spyOn(Sqlite.prototype, 'prepare')
let signedInRoutes: Route[]
let routes: Route[]
const faults: string[] = []

beforeAll(async () => {
  const [on, open] = [vi.spyOn(Api.prototype, 'on'), vi.spyOn(Api.prototype, 'open')]
  server = await startTestServer()
  prepared.mockClear()
  signedInRoutes = on.mock.calls as unknown as Route[]
  routes = [...signedInRoutes, ...(open.mock.calls as unknown as Route[])].toSorted(
    (one, other) => placeOf(one) - placeOf(other),
  )
  const { db, settingsFile } = server.services
  server.services.log = (line) => void (line.includes(' failed: ') && faults.push(line))
  await loadSampleData(db, settingsFile.read())
})
afterAll(() => server.stop())

/** What only the server knows of its fields. Everything else that they take is found by trying. */
async function knownFields({ id }: Person) {
  const category = await server.services.db
    .selectFrom('category')
    .select('id')
    .where('pair_id', '=', 1)
    .where('flow_type', '=', 'expense')
    .executeTakeFirstOrThrow()
  return {
    amount_type_id: category.id,
    to_id: 2,
    group: '1',
    user_id: String(id),
    decision_id: String(id),
    biz: 'fenmo',
    icon: `${server.address}/icons/camping.svg`,
    image: `${server.address}/icons/journal/hurt-man.svg`,
    currency_code: '人民币（CNY）',
    currency_symbol: '¥',
    period: 'daily_every',
    forever: true,
    year: 2026,
    month: 12,
  }
}

interface Sent {
  content?: unknown
  asked?: unknown
  /** In the path. */
  id?: string
  requestId?: string
}

/** As that person's app calls the server. Gives the answer. */
async function callerFor(person: Person) {
  const known = await knownFields(person)
  const named: Record<string, string> = { biz: known.biz, user: known.user_id }
  const { credential, close } = await person.openChat()
  close()
  const call = async (
    [method, path]: Route,
    { content, asked, id = '1', requestId = crypto.randomUUID() }: Sent,
  ) => {
    const place = path.replace(/:(\w+)({[^}]*})?/g, (_, name) => encodeURIComponent(named[name] ?? id))
    const search = Object.entries(asked ?? {}).map(([name, value]) => [name, String(value).slice(0, 1000)])
    const token = path.startsWith('/im/') ? credential : person.token
    const reply = await fetch(`${server.address}${place}?${new URLSearchParams(search)}`, {
      method,
      headers: { Authorization: `Bearer ${token}`, 'X-Request-ID': requestId },
      body: JSON.stringify(content),
    })
    return reply.text()
  }
  return { known, call }
}

/** Calls everything: as usual, and with these values wherever they are let through. Gives what was answered. */
async function callEverything(person: Person, values: unknown[]): Promise<string[]> {
  const { known, call } = await callerFor(person)
  const answers: string[] = []
  for (const route of routes) {
    const [method, path, { body, query }] = route
    const contentsOf = (schema?: z.ZodType) => (schema ? contentsFor(schema, known, values) : [undefined])
    const [bodies, queries] = [contentsOf(body), contentsOf(query)]
    const names = path.includes('/:') ? values.map((id) => String(id).slice(0, 1000)) : []
    const [content, asked] = [bodies[0], queries[0]]
    const calls: Sent[] = [
      ...bodies.map((content) => ({ content, asked })),
      ...queries.slice(1).map((asked) => ({ content, asked })),
      ...names
        .filter((id) => !path.includes('{[0-9]+}') || /^\d+$/.test(id))
        .map((id) => ({ content, asked, id })),
    ]
    const replies = await Promise.all(calls.map((sent) => call(route, sent)))
    answers.push(...replies.map((reply) => `${method} ${path}: ${reply}`))
  }
  return answers
}

async function tables() {
  const { rows } = await sql<{ name: string; columns: string }>`
    select m.name, group_concat(c.name) as columns from sqlite_master m, pragma_table_info(m.name) c
    where m.type = 'table' and m.name not like 'sqlite%' group by m.name`.execute(server.services.db)
  return rows.map(({ name, columns }) => ({ name, columns: columns.split(',') }))
}

/** Whatever people have written becomes the secret. */
async function hideTexts(): Promise<void> {
  const { db } = server.services
  for (const { name, columns } of await tables()) {
    const owner = columns.find((column) => /^(pair|user)_id$/.test(column)) ?? columns[0] ?? ''
    for (const column of columns.filter((column) => /^(name|title|remark|text|content)$/.test(column)))
      await sql`update or ignore ${sql.table(name)} set ${sql.ref(column)} = ${secret}
        where ${sql.ref(owner)} is not null and not json_valid(${sql.ref(column)})`.execute(db)
  }
  await sql`update chat_message set body = json_set(body, '$.text', ${secret})`.execute(db)
}

async function allRows(): Promise<string[]> {
  const rows: string[] = []
  for (const { name } of await tables()) {
    const all = await sql`select * from ${sql.table(name)}`.execute(server.services.db)
    // All chats are counted together.
    if (name !== 'chat_series') rows.push(...all.rows.map((row) => `${name} ${JSON.stringify(row)}`))
  }
  return rows
}

test('whoever is signed out is only asked to sign in', async () => {
  const codes = signedInRoutes.map(async ([method, path]) => {
    const { code } = await server.call(method, path.replace(/:\w+({[^}]*})?/g, '1'))
    return code === 401 ? [] : [`${method} ${path}: ${code}`]
  })
  expect((await Promise.all(codes)).flat()).toEqual([])
})

test('strangers see and change nothing of a pair, whatever ids they name', async () => {
  await hideTexts()
  const before = await allRows()
  const [carl, dora] = [await server.aPerson('+8613900000001'), await server.aPerson('+8613900000002')]
  await server.services.db.transaction().execute((change) => createPair(change, carl.id, dora.id))
  const answers = await callEverything(carl, ids)
  expect(answers.filter((answer) => answer.includes(secret))).toEqual([])
  const after = new Set(await allRows())
  expect(before.filter((row) => !after.has(row))).toEqual([])
})

test('a call that comes again because its answer got lost changes nothing more, and is answered the same', async () => {
  const { known, call } = await callerFor(await server.aPerson('+8613800000001'))
  const writes = async () => {
    const { rows } = await sql<{ count: number }>`select total_changes() as count`.execute(server.services.db)
    return rows[0]?.count ?? 0
  }
  const changing = new Set<string>()
  const changingAgain: string[] = []
  for (const route of routes.filter((route) => signedInRoutes.includes(route))) {
    const [method, path, { body, query }] = route
    // A code that is asked for again is another one. What deletes everything would leave nothing to the other calls.
    if (method === 'GET' || path === '/sms/bind/send' || (method === 'DELETE' && !path.includes('/:')))
      continue
    const asked = query && contentsFor(query, known, [])[0]
    for (const content of body ? contentsFor(body, known, []) : [undefined]) {
      const sent = { content, asked, id: '2', requestId: crypto.randomUUID() }
      const before = await writes()
      const answer = await call(route, sent)
      const after = await writes()
      if (!answer.startsWith('{"code":200') || after === before) continue
      changing.add(`${method} ${path}`)
      if (answer !== (await call(route, sent)) || (await writes()) > after)
        changingAgain.push(`${method} ${path}: ${answer}`)
    }
  }
  expect(changing.size).toBeGreaterThan(40)
  expect(changingAgain).toEqual([])
})

test('no content makes the server fail', async () => {
  const answers = await callEverything(await server.aPerson('+8613800000001'), odd)
  expect(answers.filter((answer) => answer.includes(secret)).length).toBeGreaterThan(50)
  expect(faults).toEqual([])
})

/** Tables in which everybody has many rows. */
const large =
  /SCAN (bill|category|chat_card|chat_message|comment|journal_\w+|live_message|notice|pair_member|reaction|regular_rule|session)\b/
/** Queries of these tests, and such as find nothing without looking. */
const others = /^(select \* from "\w+"$|update or ignore|update chat_message set body = json_set)| in \(\)/

async function planOf(text: string): Promise<string[]> {
  const values = Array.from(text.matchAll(/\?/g), () => null)
  const { rows } = await server.services.db.executeQuery<{ detail: string }>(
    CompiledQuery.raw(`explain query plan ${text}`, values),
  )
  return rows.map(({ detail }) => detail)
}

test('no call goes through the rows of everybody, nor what goes on all the time', async () => {
  for (const work of [answerWaiting, pushMessages(server.api)]) await work(server.api)
  const statements = new Set(prepared.mock.calls.map(([text]) => text))
  const slow = []
  for (const text of statements) {
    if (!/^\s*(select|update|delete|with)/.test(text) || others.test(text)) continue
    const details = await planOf(text)
    slow.push(...details.filter((detail) => large.test(detail)).map((detail) => `${detail}: ${text}`))
  }
  expect(slow).toEqual([])
})

test('what a month has cost, how many bills it has and what was saved is known without reading each of them', async () => {
  const read = []
  for (const text of new Set(prepared.mock.calls.map(([text]) => text))) {
    const isSum =
      /^select .*(count|sum)\(.* from "bill" where "pair_id" .*"day" >|^select .*deposit"?\s+(inner |on plan_id = plan.id\s+)?join "?bill/s.test(
        text,
      )
    // What else is asked for is read some days at a time.
    if (!isSum || /remark|plan_name|copy_of/.test(text)) continue
    const details = await planOf(text)
    if (!details.every((detail) => detail.includes('COVERING') || !detail.includes('bill'))) read.push(text)
  }
  expect(read).toEqual([])
})
