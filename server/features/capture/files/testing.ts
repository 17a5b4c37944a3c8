import { afterAll, beforeAll, vi } from 'vitest'
import { type Person, startTestServer, type TestServer } from '../../../testing'

/* What the tests of bill files share: whoever imports it has a server of its own, and two people who keep one book. */

export let server: TestServer
export let anna: Person
export let ben: Person
beforeAll(async () => {
  server = await startTestServer()
  ;({ anna, ben } = await server.aPair())
  // The first file waits until its reader has started, which a busy machine takes long for.
  await read(csv('2026-12-01,支出,1'))
}, 120_000)
afterAll(() => server.stop())

type Flow = Record<string, unknown>
interface Reply {
  code: number
  msg: string
  data: { list: { date: string; flows: Flow[] }[]; left_out: string[] }
}

export async function read(file: Blob | Buffer | string, name = 'bills.csv', person = anna): Promise<Reply> {
  const body = new FormData()
  body.set('app', 'wechat')
  body.set('file', new File([file as Blob], name))
  const headers = { Authorization: `Bearer ${person.token}` }
  return (await fetch(`${server.address}/api/flows/import`, { method: 'POST', headers, body })).json()
}

export const csv = (...rows: string[]) => ['日期,类型,金额,分类,备注', ...rows].join('\n')

/** The moment and the signed sum of each bill, and what was left out. */
export async function found(file: string) {
  vi.useFakeTimers({ now: new Date('2027-01-02T12:00:00'), toFake: ['Date'] })
  const { data, msg } = await read(file)
  vi.useRealTimers()
  const bills = data?.list
    .flatMap(({ flows }) => flows)
    .map(({ datetime, flow_type, amount }) => `${datetime} ${flow_type === 'income' ? '' : '-'}${amount}`)
  return { bills: bills ?? msg, leftOut: data?.left_out }
}
