import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer, type TestServer } from '../../testing'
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
