import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { formatDate } from '../../../shared/dates'
import { AssistantTaskCenter } from '../../../shared/records/assistant'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'
import { saveInto } from '../vault/savings'
import { remindOfTasks } from './reminder'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())
afterEach(() => vi.useRealTimers())

const look = async (person: Person, month = '12') =>
  AssistantTaskCenter.fromJson((await person.send('GET', `/api/assistant?year=2026&month=${month}`)).data)
const setGoal = (person: Person, goal_type: string) =>
  person.send('POST', '/api/assistant/goal', { goal_type })
const doneBy = async (person: Person) =>
  (await look(person)).daily_tasks.list.map(({ task_type, status }) => `${task_type} ${status.position}`)
const pointsOf = async (person: Person) => (await look(person)).daily_tasks.points
const collect = (person: Person, ...tasks: string[]) =>
  person.send('POST', '/api/assistant/daily_task/receive', { tasks })
const setClock = (day: number, hour = 12) =>
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 11, day, hour) })

/** As if the person had put money there. */
async function saveInVault({ id: user_id }: Person, amount: number, at: string): Promise<void> {
  await server.api.change(async (change, tell) => {
    const vault = { id: Date.now() + amount, user_id, name: '旅行' }
    const opened = await change.insertInto('vault').values(vault).returningAll().executeTakeFirstOrThrow()
    await saveInto(change, tell, opened, { amount, title: '手动攒入', at })
  })
}

/** Into a plan of both. */
async function saveInPlan(person: Person, partner: Person, amount: number): Promise<void> {
  const date = formatDate(new Date())
  const plan = { name: '旅行', method: 'daily_free', target: 900, start_time: date, end_time: date }
  const { id } = (await person.send<{ id: number }>('POST', '/api/plan', plan)).data
  await partner.send('PUT', `/api/plan/confirm/${id}`)
  const deposit = { plan_id: id, self: true, date, amount }
  expect((await person.send('POST', '/api/plan/record', deposit)).code).toBe(200)
}

test('a goal shows what its owner has done in the book, and nobody else', async () => {
  const { anna, ben } = await server.aPair()
  expect(await look(anna)).toMatchObject({ goal: { goal_type: { name: 'none' } }, daily_tasks: { list: [] } })

  await setGoal(anna, 'plan_expense')
  const own = { amount_user: anna.id }
  const pictures = ['1.png', '2.png'].map((name) => `${server.address}/files/${name}`)
  const bills = [
    aBill({ ...own, images: pictures, remark: '午饭' }),
    aBill({ ...own, amount: 3000, amount_type: '交通', amount_type_id: 2 }),
    aBill({ date: '2026-11-05', flow_time: '2026-11-05 09:00', remark: '一起吃' }),
  ]
  for (const bill of bills) await anna.send('POST', '/api/flows', bill)
  await ben.send('POST', '/api/flows', aBill({ images: pictures, amount_user: anna.id }))
  await anna.send('PATCH', '/api/targets/v2', {
    year: 2026,
    month: 12,
    user_id: anna.id,
    total_target: 10_000,
  })
  await saveInVault(anna, 700, '2026-12-05 10:00')
  await saveInVault(anna, 50, '2026-11-30')
  await saveInVault(ben, 9, '2026-12-05')
  await ben.send('POST', '/api/flows', aBill({ amount_user: ben.id }))
  await saveInPlan(ben, anna, 40)

  const { goal } = await look(anna)
  expect(goal).toMatchObject({
    title: '合理安排消费计划',
    ...{ total_account: 3, total_account_days: 2, total_remark: 2, total_images: 2 },
    ...{ total_deposit: 750, monthly_deposit: 700 },
    target_progress: { total_expense: 5500, total_target: 10_000 },
  })
  const parts = goal.target_progress.type_expense_list
  expect(parts.map(({ expense, color }) => [expense, /^[0-9A-F]{6}$/.test(color)])).toEqual([
    [3000, true],
    [2500, true],
  ])
  for (const month of ['13', '0', 'x']) {
    const refused = await anna.send('GET', `/api/assistant?year=2026&month=${month}`)
    expect(refused).toMatchObject({ code: 400, msg: '月份不正确' })
  }

  await saveInPlan(anna, ben, 30)
  await anna.send('DELETE', '/api/match')
  expect((await look(anna)).goal).toMatchObject({ total_account: 3, total_deposit: 780 })
})

test('each task of the day pays once, and what nobody collects ends with the day', async () => {
  setClock(5)
  const { anna, ben } = await server.aPair()
  await setGoal(ben, 'deposit')
  await ben.send('POST', '/api/flows', aBill())
  const report = (task: string) => anna.send('PUT', `/api/assistant/daily_task/complete/${task}`)
  // Done before there is a goal, it counts as well.
  await report('look_store_form')
  await setGoal(anna, 'deposit')
  expect(await doneBy(anna)).toEqual(['account 0', 'store 0', 'look_store_form 1'])
  expect(await report('x')).toMatchObject({ code: 400, msg: '任务不存在' })

  await anna.send('POST', '/api/flows', aBill({ auto: true }))
  expect((await doneBy(anna))[0]).toBe('account 0')
  await anna.send('POST', '/api/flows', aBill())
  await saveInVault(anna, 100, '2026-12-05 12:00')
  expect(await doneBy(anna)).toEqual(['account 1', 'store 1', 'look_store_form 1'])

  expect((await anna.send('POST', '/api/assistant/daily_task/receive', { tasks: 'account' })).code).toBe(400)
  expect((await collect(anna, 'account', 'look_form', 'x')).code).toBe(200)
  expect((await collect(anna, 'account')).code).toBe(200)
  expect([await doneBy(anna), await pointsOf(anna)]).toEqual([
    ['account 2', 'store 1', 'look_store_form 1'],
    10,
  ])
  expect((await doneBy(ben))[0]).toBe('account 1')
  const { data: records } = await anna.send('GET', '/api/point/records')
  expect(records).toMatchObject([{ point: 10, reason: '记一笔账' }])

  await setGoal(anna, 'record_life')
  await anna.send('POST', '/api/flows/comment', { id: await newestBill(anna), text: '好吃' })
  expect(await doneBy(anna)).toEqual(['account 2', 'comment 1', 'look_flow 0'])
  await collect(anna, 'account', 'comment')
  expect(await pointsOf(anna)).toBe(15)

  await setGoal(anna, 'deposit')
  setClock(6)
  expect(await doneBy(anna)).toEqual(['account 0', 'store 0', 'look_store_form 0'])
  await collect(anna, 'account', 'store', 'look_store_form')
  expect(await pointsOf(anna)).toBe(15)
})

const newestBill = async (person: Person) => {
  const bills = server.services.db.selectFrom('bill').select('id').where('author_id', '=', person.id)
  return (await bills.orderBy('id', 'desc').executeTakeFirstOrThrow()).id
}

test('a video that was counted but not paid can still be paid, and counts nothing more', async () => {
  setClock(5)
  const anna = await server.aPerson()
  await setGoal(anna, 'chat')
  const watch = async () => (await anna.send('PUT', '/api/reward/task/2')).code
  const task = async () => {
    const { current, target, status, task_type } = (await look(anna)).special_tasks.list[1] ?? {}
    return [task_type, current, target, status?.name]
  }
  expect([await task(), await watch(), await task()]).toEqual([
    ['watch', 0, 1, 'uncompleted'],
    200,
    ['watch', 1, 1, 'completed'],
  ])
  expect([await watch(), await task()]).toEqual([200, ['watch', 1, 1, 'completed']])
  expect((await anna.send('GET', '/api/reward/task/receive/2')).data).toMatchObject({ is_finished: true })
  expect([await watch(), await task()]).toEqual([400, ['watch', 1, 1, 'received']])
})

test('at 20:00 a phone tells of open tasks, once, and only where there is a goal and its switch is on', async () => {
  const { anna, ben } = await server.aPair()
  const cleo = await server.aPerson()
  for (const { id } of [anna, cleo])
    await server.services.db
      .updateTable('notify_settings')
      .set({ enable: 1, assistant: 1 })
      .where('user_id', '=', id)
      .execute()
  for (const person of [anna, ben]) await setGoal(person, 'deposit')
  setClock(7)
  await anna.send('POST', '/api/flows', aBill())
  const pushes = async (now: string) => {
    const { settingsFile, db } = server.services
    await server.due(
      remindOfTasks(() => settingsFile.read()),
      now,
    )
    const sent = await db.deleteFrom('push').returning(['user_id', 'content']).execute()
    return sent.map(({ user_id, content }) => [user_id, JSON.parse(content).text, JSON.parse(content).route])
  }
  expect(await pushes('2026-12-07 19:59')).toEqual([])
  const told = [[anna.id, expect.stringContaining('完成了1个，还差2个'), '/assistant']]
  expect(await pushes('2026-12-07 20:00')).toEqual(told)
  await setGoal(cleo, 'chat')
  expect(await pushes('2026-12-07 20:01')).toEqual([])
})
