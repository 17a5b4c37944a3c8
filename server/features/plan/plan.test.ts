import { sql } from 'kysely'
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import { addDays, formatDate } from '../../../shared/dates'
import type { MonthSummaryModel } from '../../../shared/records/bill'
import type { PlanTargetModel } from '../../../shared/records/budget'
import type { NotificationSummary } from '../../../shared/records/notice'
import { SaveType, SavingsPlanDetail, SavingsPlanGroupsModel } from '../../../shared/records/plan'
import { recordAttempt } from '../../core/attempts'
import { type Person, startTestServer, type TestServer } from '../../testing'
import { closeAccount } from '../account/closeAccount'
import { mostPlans, mostSavings } from './store'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

const today = formatDate(new Date())

/** Ten days from today, 5 yuan a day of each. */
const aPlan = (changes = {}) => ({
  name: '看海',
  cover: '',
  method: 'daily',
  target: 10_000,
  unit: 1000,
  start_time: today,
  end_time: addDays(today, 9),
  ...changes,
})

const make = (person: Person, changes = {}, headers = {}) =>
  person.send<{ id: number; tips: string }>('POST', '/api/plan', aPlan(changes), headers)
const read = async (person: Person, id: number) =>
  SavingsPlanDetail.fromJson((await person.send('GET', `/api/plan/${id}`)).data)
const groupsOf = async (person: Person) => {
  const groups = SavingsPlanGroupsModel.fromJson((await person.send('GET', '/api/plans')).data)
  return Object.fromEntries(Object.entries(groups).map(([name, plans]) => [name, plans?.map(({ id }) => id)]))
}
const save = (person: Person, plan_id: number, { self = true, date = today, amount = 500 } = {}) =>
  person.send<{ completed: boolean; record_id: number }>('POST', '/api/plan/record', {
    ...{ plan_id, self, date, amount },
  })

/** A plan of both, confirmed. */
async function aRunningPlan(changes = {}) {
  const { anna, ben } = await server.aPair()
  const { id } = (await make(anna, changes)).data
  await ben.send('PUT', `/api/plan/confirm/${id}`)
  return { anna, ben, id }
}

/** What somebody's phone was told about plans since the last look. */
async function toldTo({ id }: Person): Promise<object[]> {
  const { db } = server.services
  const rows = await db.selectFrom('live_message').select('text').where('user_id', '=', id).execute()
  await db.deleteFrom('live_message').where('user_id', '=', id).execute()
  return rows.flatMap(({ text }) => {
    const { type, planId, userId, state } = JSON.parse(text)
    return type === 3 ? [{ planId, userId, state }] : []
  })
}

describe('a plan is agreed upon', () => {
  test('the partner confirms what the other one has made, and each sees it from the own side', async () => {
    const { anna, ben } = await server.aPair()
    const { id } = (await make(anna)).data
    expect((await read(anna, id)).plan).toMatchObject({ dot: false, confirm_status_content: '等待确认' })
    expect((await read(ben, id)).plan).toMatchObject({
      ...{ name: '看海', method: SaveType.daily, user_id: anna.id, confirm_status: 1, left_days: 9 },
      ...{ dot: true, confirm_status_content: '去确认' },
    })
    expect(await groupsOf(ben)).toEqual({ in_confirm: [id], in_progress: [], finished: [] })
    expect((await anna.send('PUT', `/api/plan/confirm/${id}`)).msg).toBe('要等对方确认哦~')
    expect((await save(anna, id)).msg).toBe('对方确认后才能开始存钱哦~')

    // The answer may have been lost: asked again, it is fine.
    for (const _ of [1, 2]) expect((await ben.send('PUT', `/api/plan/confirm/${id}`)).data).toEqual({})
    expect(await groupsOf(anna)).toEqual({ in_confirm: [], in_progress: [id], finished: [] })
    const told = [anna, ben].map(({ id: userId }) => ({ planId: id, userId, state: 2 }))
    expect([await toldTo(anna), await toldTo(ben)]).toEqual([told, told])
  })

  test('whoever changes a waiting plan asks the other one; a running plan stays as it is', async () => {
    const { anna, ben } = await server.aPair()
    const { id } = (await make(anna)).data
    const change = (person: Person, changes: object) => person.send('PUT', `/api/plan/${id}`, aPlan(changes))
    expect((await change(ben, { name: '看山' })).data).toEqual({ id })
    expect((await read(anna, id)).plan).toMatchObject({ name: '看山', user_id: ben.id, dot: true })
    expect((await ben.send('PUT', `/api/plan/confirm/${id}`)).code).toBe(400)
    expect((await anna.send('PUT', `/api/plan/confirm/${id}`, { revision: 1 })).code).toBe(200)
    expect((await change(ben, {})).msg).toBe('这个存钱计划已经开始，不能再修改了')
  })

  test('nobody signs what the other one has just changed', async () => {
    const { anna, ben } = await server.aPair()
    const { id } = (await make(ben, { target: 100_000 })).data
    const confirm = (body?: object) => anna.send('PUT', `/api/plan/confirm/${id}`, body)
    const seen = (await read(anna, id)).plan
    await ben.send('PUT', `/api/plan/${id}`, aPlan({ target: 99_900_000 }))
    expect((await confirm({ revision: seen?.revision })).msg).toBe('对方刚刚修改了这个计划，请看过再确认~')
    // An older app can't say what it shows.
    for (const body of [undefined, {}]) expect((await confirm(body)).msg).toContain('请重新打开啾朵口袋')
    expect((await read(anna, id)).plan?.confirm_status).toBe(1)
    const { revision } = (await read(anna, id)).plan ?? {}
    expect((await confirm({ revision })).code).toBe(200)
  })

  test('who takes back a plan that waits deletes none that has begun', async () => {
    const { anna, id } = await aRunningPlan()
    expect((await anna.send('DELETE', `/api/plan/${id}?waiting=true`)).code).toBe(400)
    expect((await anna.send('DELETE', `/api/plan/${id}`)).code).toBe(200)
  })

  test('a call that comes again makes no second plan, with other content it corrects the first', async () => {
    const { anna, ben } = await server.aPair()
    const headers = { 'X-Request-ID': 'one plan' }
    const { id } = (await make(anna, {}, headers)).data
    expect((await make(anna, {}, headers)).data.id).toBe(id)
    expect((await make(anna, { target: 20_000 }, headers)).data.id).toBe(id)
    expect((await read(anna, id)).plan?.target).toBe(20_000)
    expect(await groupsOf(anna)).toMatchObject({ in_confirm: [id] })

    await ben.send('PUT', `/api/plan/${id}`, aPlan({ target: 30_000 }))
    expect((await make(anna, { target: 40_000 }, headers)).msg).toContain('对方刚刚修改了')
    expect((await read(anna, id)).plan?.target).toBe(30_000)
  })

  test('the mascot agrees at once, and its plans go with the account', async () => {
    const anna = await server.aPerson()
    expect((await make(anna)).msg).toBe('匹配搭子后才能一起存钱哦~')
    await anna.send('POST', '/api/match/virtual')
    const headers = { 'X-Request-ID': 'one plan' }
    const { id, tips } = (await make(anna, { name: '看还' }, headers)).data
    expect(tips).toBe('')
    // The answer was lost, and then she saw the slip.
    expect((await make(anna, {}, headers)).data.id).toBe(id)
    expect((await read(anna, id)).plan?.name).toBe('看海')
    expect((await save(anna, id, { self: false })).code).toBe(200)
    expect((await read(anna, id)).other).toMatchObject([{ amount: 500, from: anna.id }])
    await server.services.db.transaction().execute((change) => closeAccount(change, anna.id))
    const plans = server.services.db.selectFrom('plan').selectAll().where('id', '=', id)
    expect(await plans.execute()).toEqual([])
  })

  test.each([
    [{ name: '  ' }, '好的计划得配上一个好的名称'],
    [{ method: 'unknown' }, '请选择你想怎么存钱吧～'],
    [{ cover: 'javascript:alert(1)' }, '封面地址不正确'],
    [{ target: -5 }, '存钱金额必须大于 0 哦~'],
    [{ end_time: addDays(today, -1) }, '结束日期不能早于开始日期'],
    [{ end_time: '9999-12-31' }, '存钱计划最长 50 年哦~'],
    [{ end_time: 'soon' }, '日期不正确'],
    [{ start_time: '2026-12-31T00:00' }, '日期不正确'],
    [{ target: 19 }, '金额太小啦，每人每期至少要存 1 分钱'],
  ])('%j is refused', async (changes, msg) => {
    const { anna } = await server.aPair()
    expect(await make(anna, changes)).toMatchObject({ code: 400, msg })
    expect(await groupsOf(anna)).toMatchObject({ in_confirm: [] })
  })

  test('a pair has so many plans at most, and may go on when it has deleted one', async () => {
    const { anna, id } = await aRunningPlan()
    const { db } = server.services
    const plan = await db.selectFrom('plan').selectAll().where('id', '=', id).executeTakeFirstOrThrow()
    const { id: _, ...more } = plan
    await db
      .insertInto('plan')
      .values(Array(mostPlans - 1).fill(more))
      .execute()
    expect((await make(anna)).msg).toBe('最多 500 个存钱计划，先删除一些吧~')
    await anna.send('DELETE', `/api/plan/${id}`)
    expect((await make(anna)).code).toBe(200)
  })

  test('a pair has so many savings at most', async () => {
    const { anna, id } = await aRunningPlan()
    expect((await save(anna, id)).code).toBe(200)
    const { db } = server.services
    const numbers = sql`with recursive number (n) as (values (2) union all select n + 1 from number where n < ${mostSavings})`
    const copied = sql`pair_id, author_id, acted_by, owner_id, flow_type, amount, category_id, category_name,
      category_icon, remark, day, flow_time, asset_name, asset_icon, images`
    await sql`insert into bill (request_id, ${copied}) ${numbers} select 'saving ' || n, ${copied} from number,
      (select * from bill where id = (select max(bill_id) from deposit where plan_id = ${id}))`.execute(db)
    await sql`insert into deposit (bill_id, plan_id, owner_id, day, at)
      select id, ${id}, owner_id, id, day from bill where request_id like 'saving %'`.execute(db)
    expect((await save(anna, id, { date: addDays(today, 1) })).msg).toBe(
      '最多 30000 笔存入记录，先删除一些吧~',
    )
  })

  test('a plan of another pair is as good as gone', async () => {
    const { id } = await aRunningPlan()
    const { anna: stranger } = await server.aPair()
    const gone = { code: 1006, msg: '这个存钱计划不存在，或者已经取消了' }
    for (const answer of [
      stranger.send('GET', `/api/plan/${id}`),
      stranger.send('GET', '/api/plan/999999'),
      stranger.send('PUT', `/api/plan/${id}`, aPlan()),
      stranger.send('PUT', `/api/plan/confirm/${id}`),
      stranger.send('PUT', `/api/plan/free/${id}`),
      stranger.send('DELETE', `/api/plan/${id}`),
      save(stranger, id),
    ])
      expect(await answer).toMatchObject(gone)
  })
})

describe('both save', () => {
  test('a deposit is a saving record, counts once for both, and can be taken back', async () => {
    const { anna, ben, id } = await aRunningPlan()
    const tomorrow = addDays(today, 1)
    const { record_id } = (await save(ben, id, { self: false, date: tomorrow })).data
    const both = await Promise.all([save(anna, id), save(ben, id, { self: false })])
    expect(both.map(({ code }) => code).sort()).toEqual([200, 400])
    expect(both.map(({ msg }) => msg)).toContain('这一期已经存过啦~')

    const { plan, self } = await read(anna, id)
    expect(plan).toMatchObject({
      current: 1000,
      self_current: 1000,
      other_current: 0,
      terms: 2,
      stored: true,
    })
    expect(self[1]).toMatchObject({ id: record_id, date: tomorrow, amount: 500, from: ben.id })
    expect((await read(ben, id)).plan).toMatchObject({ self_current: 0, other_current: 1000, stored: false })
    // What is saved ahead counts today.
    const bill = (await anna.send('GET', `/api/flows/${record_id}`)).data
    expect(bill).toMatchObject({
      datetime: today,
      amount_user: anna.id,
      action_uid: ben.id,
      plan_name: '看海',
    })

    await toldTo(anna)
    expect((await anna.send('DELETE', `/api/plan/record/${record_id}`)).code).toBe(200)
    expect((await read(ben, id)).other).toHaveLength(1)
    expect(await toldTo(anna)).toEqual([{ planId: id, userId: anna.id, state: 2 }])
    expect((await save(anna, id, { date: tomorrow })).code).toBe(200)
  })

  test('each sees the period of the day that the own phone shows', async () => {
    const { anna, ben, id } = await aRunningPlan()
    await save(anna, id)
    const headers = { 'X-Phone-Time': `${addDays(today, 1)} 00:01` }
    const { plan } = SavingsPlanDetail.fromJson(
      (await anna.send('GET', `/api/plan/${id}`, undefined, headers)).data,
    )
    expect(plan).toMatchObject({ stored: false, left_days: 8 })
    expect((await read(anna, id)).plan).toMatchObject({ stored: true, left_days: 9 })
    expect((await read(ben, id)).plan).toMatchObject({ stored: false, left_days: 9 })
  })

  test('only a free plan leaves the amount open; a day outside the plan is refused', async () => {
    const { anna, id } = await aRunningPlan({ method: 'weekly', end_time: addDays(today, 13) })
    const refused = await Promise.all(
      [1, 14, -7].map((days) => save(anna, id, { date: addDays(today, days) })),
    )
    expect(new Set(refused.map(({ msg }) => msg))).toEqual(new Set(['这一天不在存钱计划里']))
    expect((await save(anna, id, { amount: 0 })).code).toBe(400)
    expect((await save(anna, id, { date: addDays(today, 7), amount: 1 })).code).toBe(200)
    expect((await read(anna, id)).plan).toMatchObject({ current: 2500, stored: false })
  })

  test('the last deposit completes a plan, taking one back reopens it', async () => {
    const { anna, ben, id } = await aRunningPlan({ end_time: today })
    expect((await save(anna, id)).data.completed).toBe(false)
    const { completed, record_id } = (await save(anna, id, { self: false })).data
    expect(completed).toBe(true)
    expect(await groupsOf(ben)).toMatchObject({ in_progress: [], finished: [id] })
    expect((await save(ben, id)).msg).toBe('这个存钱计划已经完成啦~')
    await ben.send('DELETE', `/api/plan/record/${record_id}`)
    expect(await groupsOf(ben)).toMatchObject({ in_progress: [id], finished: [] })
  })

  test('a free plan ends only when somebody says so, and not below its target', async () => {
    const { anna, id } = await aRunningPlan({ method: 'daily_free', target: 900, end_time: today })
    const end = () => anna.send('PUT', `/api/plan/free/${id}`)
    const { record_id } = (await save(anna, id, { amount: 800 })).data
    expect((await end()).msg).toBe('还没有达到存钱目标哦~')
    expect((await save(anna, id, { self: false, amount: 200 })).data.completed).toBe(false)
    expect((await end()).code).toBe(200)
    expect((await read(anna, id)).plan).toMatchObject({ completed: true, current: 1000 })
    await anna.send('DELETE', `/api/plan/record/${record_id}`)
    expect((await read(anna, id)).plan).toMatchObject({ completed: true, current: 200 })
  })

  test('a deleted plan takes its saving records along', async () => {
    const { anna, ben, id } = await aRunningPlan()
    const { record_id } = (await save(anna, id)).data
    await toldTo(anna)
    expect((await ben.send('DELETE', `/api/plan/${id}`)).code).toBe(200)
    expect((await anna.send('GET', `/api/flows/${record_id}`)).code).toBe(404)
    expect(await toldTo(anna)).toEqual([{ planId: id, userId: ben.id, state: 3 }])
  })
})

test('no name of a plan turns round the amounts that stand behind it', async () => {
  const { anna, ben } = await server.aPair()
  const { data } = await make(ben, { name: '旅行\u202e' })
  expect((await anna.send('GET', `/api/plan/${data.id}`)).data).toMatchObject({ plan: { name: '旅行' } })
})

test('a month asks for what its confirmed plans need of both, and tells it plan by plan', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2027, 0, 25, 12) })
  const { anna, ben, id } = await aRunningPlan({ start_time: '2027-01-25', end_time: '2027-02-03' })
  const free = { method: 'daily_free', unit: 300, start_time: '2027-01-30', end_time: '2027-02-28' }
  const other = (await make(ben, { name: '随便存', ...free })).data.id
  const january = '?year=2027&month=1'
  const targets = async () => (await anna.send<PlanTargetModel>('GET', `/api/targets${january}`)).data
  expect(await targets()).toMatchObject({ store_target: 7000, plan_info: [{ name: '看海', target: 7000 }] })
  await anna.send('PUT', `/api/plan/confirm/${other}`)
  expect(await targets()).toMatchObject({
    store_target: 7600,
    plan_info: [{}, { name: '随便存', target: 600 }],
  })
  const { store_target } = (await ben.send<MonthSummaryModel>('GET', `/api/flows${january}`)).data
  expect(store_target).toBe(7600)

  await save(anna, id, { date: '2027-01-25' })
  expect((await ben.send('GET', `/api/plan/profile${january}`)).data).toMatchObject({
    ...{ total_store: 500, store_target: 7600, plans: [{ id }, { id: other }] },
  })
  vi.useRealTimers()
})

test('a call to save and a word of agreement reach the partner, who may want to hear nothing at all', async () => {
  const { anna, ben } = await server.aPair()
  const waiting = async () => {
    const pushes = server.services.db.selectFrom('push').select('content').where('user_id', '=', ben.id)
    return (await pushes.execute()).map(({ content }) => JSON.parse(content))
  }
  await ben.send('PUT', '/api/settings/notify', { every_time: false, enable: true })
  expect((await anna.send('POST', '/api/plan/push', { message: '推送内容' })).code).toBe(200)
  expect(await waiting()).toMatchObject([
    { route: '/home?tab=1', title: expect.stringContaining('喊你来存钱') },
  ])
  const { id } = (await ben.send<{ id: number }>('POST', '/api/plan', aPlan())).data
  for (const _ of ['once', 'again']) await anna.send('PUT', `/api/plan/confirm/${id}`)
  const route = `/home/save_detail?planId=${id}`
  expect((await waiting()).slice(1)).toMatchObject([{ title: expect.stringContaining('确认了「'), route }])
  await ben.send('PUT', '/api/settings/notify', { enable: false })
  await anna.send('POST', '/api/plan/push', { plan_id: id })
  expect((await anna.send('POST', '/api/plan/push/invite', { plan_id: id })).code).toBe(400)
  expect(await waiting()).toHaveLength(2)
  // Whoever has the app open, or wants no pushes, finds it there.
  const { user_message } = (await ben.send<NotificationSummary>('GET', '/api/notifications')).data
  expect(user_message.notifications.map((notice) => notice.route)).toEqual([route, '/home?tab=1'])
  await recordAttempt(server.services.db, 'call-to-save', String(anna.id), 18)
  expect((await anna.send('POST', '/api/plan/push', {})).msg).toBe('已经给对方发送推送提醒啦，等会再来吧')
})
