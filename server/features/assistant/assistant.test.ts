import { sql } from 'kysely'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { costOf, leastOfEach, type Person, startTestServer, type TestServer } from '../../testing'
import { closeAccount } from '../account/closeAccount'
import { goalOf } from './goals'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

test('a goal is kept with what was answered, until another one takes its place or the account is closed', async () => {
  const anna = await server.aPerson()
  const goal = async () => {
    const { data } = await anna.send('GET', '/api/assistant/exists')
    return [data.exists, await goalOf(server.services.db, anna.id)]
  }
  const set = (body: object) => anna.send('POST', '/api/assistant/goal', body)
  expect(await goal()).toEqual([false, undefined])

  await set({ goal_type: 'deposit', choice1: '1', choice2: null, choice1_content: '每天都攒' })
  const answers = JSON.stringify({ choice1: '1', choice1_content: '每天都攒' })
  const saved = [true, { user_id: anna.id, type: 'deposit', answers }]
  expect(await goal()).toEqual(saved)

  for (const wrong of [{}, { goal_type: 'x' }, { goal_type: null }, { goal_type: 'none' }])
    expect(await set(wrong)).toMatchObject({ code: 400, msg: '请选择一个目标' })
  expect(await set({ goal_type: 'chat', choice1: 1 })).toMatchObject({ code: 400, msg: '回答不正确' })
  expect(await goal()).toEqual(saved)

  await set({ goal_type: 'form_habit' })
  expect((await goal())[1]).toMatchObject({ type: 'form_habit', answers: '{}' })
  await server.api.change((change) => closeAccount(change, anna.id))
  expect(await goalOf(server.services.db, anna.id)).toBeUndefined()
})

test('days of the chat are counted without reading all that was ever written', async () => {
  const [{ anna }, { anna: silent }] = [await server.aPair(), await server.aPair()]
  const show = async ({ send }: Person) => (await send('GET', '/api/assistant?year=2026&month=12')).data.goal
  for (const { send } of [anna, silent]) await send('POST', '/api/assistant/goal', { goal_type: 'chat' })
  // Of yesterday, of the day before and of last week.
  await sql`insert into chat_message (id, number, pair_id, sender_id, at, body, attributes)
    with recursive number (n) as (values (0) union all select n + 1 from number where n < 149999)
    select n + 1, n + 1, pair_id, user_id, ${Date.now()} - (case n % 3 when 2 then 7 else n % 3 + 1 end) * 86400000,
      '{"text":"早上好"}', '{}' from number, pair_member where user_id = ${anna.id}`.execute(
    server.services.db,
  )
  expect(await show(anna)).toMatchObject({ consecutive_chat_days: 2, total_chat_days: 3 })
  const [much = 0, usual = 0] = await leastOfEach(
    () => costOf(() => show(anna)),
    () => costOf(() => show(silent)),
  )
  expect(much).toBeLessThan(2 * usual)
})
