import { expect, test, vi } from 'vitest'
import type { Database } from '../server/core/database'
import { addDays, formatDate } from '../shared/dates'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let db: Database
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  db = await world.database()
  ;({ anna, ben } = await world.twoPeople())
})

const remindAtEight = (phone: Phone, content: string) =>
  phone.chooseNotices({ enable: true, daily: { enable: true, time: '20:00', content } })

const askForLogs = (number: string) => world.runCommand('askForLogs', number, '闪退')

/** Whose logs have come, oldest first. */
async function senders(): Promise<(string | null)[]> {
  const reports = db.selectFrom('phone_report').innerJoin('user', 'user.id', 'phone_report.user_id')
  const logs = await reports.select('nickname').where('kind', '=', 'log').execute()
  return logs.map(({ nickname }) => nickname)
}
/** A login to the queue is tried again after up to 12 s. */
const haveCome = (...names: string[]) =>
  vi.waitFor(async () => expect((await senders()).sort()).toEqual([...names].sort()), {
    timeout: 40_000,
    interval: 200,
  })

test('a running phone sends its logs once when asked, and after the server was gone', async () => {
  askForLogs('13800000001')
  await haveCome('安娜')
  await world.killServer()
  await world.startServer()
  for (const number of ['13800000001', '13800000002']) askForLogs(number)
  await haveCome('安娜', '安娜', '小本')
})

test('without the queue a request waits, and nobody gets what is for who was signed in before', async () => {
  await remindAtEight(anna, '安娜，记账啦')
  await anna.setHost('queueCut', true)
  askForLogs('13800000001')
  await anna.signOut()
  await anna.enterCode(await anna.askForCode('13800000003'))
  await anna.startBook('小川')
  askForLogs('13800000003')
  expect(await senders()).toHaveLength(3)
  await anna.setHost('queueCut', false)
  await haveCome('安娜', '安娜', '小本', '小川')

  await remindAtEight(anna, '小川，记账啦')
  await anna.setHost('background', true)
  world.runCommand('bookRules', addDays(formatDate(new Date()), 1), '20:00')
  await anna.banner('小川，记账啦').waitFor()
  expect(await anna.banner('记账啦').count()).toBe(1)
  await anna.setHost('background', false)

  await ben.setHost('queueCut', true)
  askForLogs('13800000002')
  await ben.addBill({ category: '餐饮', amount: '1' })
  expect(await senders()).toHaveLength(4)
  await ben.setHost('queueCut', false)
  await haveCome('安娜', '安娜', '小本', '小川', '小本')
  expect(world.problems).toEqual([])
})
