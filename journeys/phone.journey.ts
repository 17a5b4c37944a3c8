import { readFileSync, writeFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { Database } from '../server/core/database'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let db: Database
let anna: Phone

inOneWorld(
  async (started) => {
    world = started
    db = await world.database()
    anna = await world.phone('anna', { isInstalled: true })
    await anna.signUp('13800000001', '安娜')
  },
  { isForDevelopers: true },
)

interface Told {
  ev: string
  arg: { __seq_id: number; __timestamp__: number; duration_ms: number }
}

/** What phones have told the server so far, oldest first. */
const arrived = async (kind: string) =>
  (await db.selectFrom('phone_report').selectAll().where('kind', '=', kind).execute()).map(
    ({ content }) => content,
  )
const events = async (name: string) =>
  [...(await arrived('track')), ...(await arrived('event'))]
    .map((content): Told => JSON.parse(content))
    .filter(({ ev }) => ev === name)

function changeSettings(section: 'onlineParameters' | 'frequencyRules', change: object): void {
  const file = `${world.folder}/settings.json`
  const settings = JSON.parse(readFileSync(file, 'utf8'))
  Object.assign(settings[section], change)
  writeFileSync(file, JSON.stringify(settings))
}

/** The phone asks at each start, and has the answer a moment later. */
const phoneHas = (text: string) =>
  anna.page.waitForFunction((text) => Object.values(localStorage).some((value) => value.includes(text)), text)

/** When the present use of the app began, as it has written that down itself. */
async function beginOfUse(page: Page): Promise<number> {
  const begin = await page.waitForFunction(async () => {
    const { held = [] } = await navigator.locks.query()
    const [record] = held.flatMap(({ name }) => localStorage.getItem(`app.life/${name}`) ?? [])
    return record && Date.parse(JSON.parse(JSON.parse(record)).created.replace(' ', 'T'))
  })
  return Number(await begin.jsonValue())
}

/** What was told of the end of the use that began then. */
const endsOfUse = async (begin: number) =>
  (await events('ta_app_end')).filter(({ arg }) => arg.__timestamp__ - arg.duration_ms === begin)

async function inPanel(phone: Phone, use: (panel: Page) => Promise<unknown>): Promise<void> {
  const panel = await phone.page.context().newPage()
  await panel.goto(`${phone.address}/host.html`)
  await use(panel)
  await panel.close()
}

test('a failing certificate and a damaged record of use do not stop the start', async () => {
  changeSettings('onlineParameters', { oaid_certificate: 'http://127.0.0.1:1/certificate' })
  await anna.open()
  await phoneHas('http://127.0.0.1:1/certificate')
  await anna.page.evaluate(() => localStorage.setItem('app.life/fenmo_old', '{"created":'))
  await anna.open()
  await anna.seesHome()
})

test('a saved bill is told with rising numbers, and then as often as the server wants', async () => {
  await anna.addBill({ category: '餐饮', amount: '1' })
  await soon(async () => expect(await events('manage_manual')).toHaveLength(1))
  const [[opened], [saved]] = [await events('to_account_bottom_ck'), await events('manage_manual')]
  expect(opened?.arg.__seq_id).toBeLessThan(saved?.arg.__seq_id ?? 0)

  changeSettings('onlineParameters', { intercept_cmgo_event_switch: 1, last: 'the last parameter' })
  const list = [{ poke_type: 'track', name: 'manage_manual', rule: 'once_per_day' }]
  changeSettings('frequencyRules', { list })
  await anna.open()
  await phoneHas('the last parameter')
  await phoneHas('once_per_day')
  for (const amount of ['2', '3']) await anna.addBill({ category: '餐饮', amount })
  await soon(async () => expect(await events('Account.SUC')).toHaveLength(2))
  expect(await events('manage_manual')).toHaveLength(2)
})

test('the time in front is told when the app is left, and after a kill by the next start', async () => {
  const openedAt = Date.now()
  await anna.open()
  await anna.seesHome()
  const begin = await beginOfUse(anna.page)
  await anna.page.waitForTimeout(1000)
  await anna.switchHost('App in the background', true)
  const longest = Date.now() - openedAt
  await expect.poll(() => endsOfUse(begin)).toHaveLength(1)
  const [end] = await endsOfUse(begin)
  expect(end?.arg.duration_ms).toBeGreaterThan(1000)
  expect(end?.arg.duration_ms).toBeLessThan(longest)
  await anna.switchHost('App in the background', false)

  await anna.page.goto('about:blank')
  const killed = await anna.page.context().newPage()
  await killed.goto(anna.address)
  const killedUse = await beginOfUse(killed)
  await killed.goto('chrome://crash').catch(() => {})
  await killed.close()
  // The crash may take the empty page along, and a moment later than the command returns.
  await soon(() => anna.open())
  await expect.poll(() => endsOfUse(killedUse)).toHaveLength(1)
})

test('a new bill carries its place when the person lets the app know it', async () => {
  const places = () => db.selectFrom('bill').select(['lat', 'lng']).orderBy('id', 'desc').execute()
  expect((await places())[0]).toEqual({ lat: null, lng: null })
  await inPanel(anna, async (panel) => {
    await panel.getByText('Permissions, album and position').click()
    await panel.getByLabel(/^Position/).fill('31, 121.5')
    await panel.getByRole('combobox', { name: 'Location' }).first().selectOption('granted')
  })
  await anna.addBill({ category: '餐饮', amount: '3' })
  expect((await places())[0]).toEqual({ lat: 31, lng: 121.5 })
})

/** The phone hears that they are wanted once its home page has rested for a while. */
const comes = (kind: 'log' | 'notice', count: number) =>
  expect.poll(() => arrived(kind), { timeout: 60_000 }).toHaveLength(count)

test('the logs of one user are fetched, also from a phone that was off, and hold no secret and nobody else', async () => {
  const ben = await world.phone('ben')
  const signIn = async (number: string, nickname: string) => {
    const code = await ben.askForCode(number)
    await ben.enterCode(code)
    await ben.startBook(nickname)
    return code
  }
  await ben.agreeToPrivacy()
  const code = await signIn('13800000002', '小本')
  const token = await ben.page.evaluate(() => localStorage.getItem('mxlogin.store/mxMidLoginToken') ?? '')
  await ben.page.goto('about:blank')

  world.runCommand('askForLogs', '13800000002', '闪退')
  await ben.open()
  await comes('notice', 1)
  const [file = '', ...others] = await arrived('log')
  expect(others).toEqual([])
  const log = readFileSync(`${world.folder}/${file}`, 'utf8')
  expect(log).toContain('[AppAnalysis]')
  for (const secret of [code, JSON.parse(token), '13800000002', '小本']) expect(log).not.toContain(secret)

  await ben.signOut()
  await signIn('13800000003', '小川')
  world.runCommand('askForLogs', '13800000003', '卡顿')
  await ben.open()
  await comes('log', 2)
  const [, nextFile = ''] = await arrived('log')
  const next = readFileSync(`${world.folder}/${nextFile}`, 'utf8')
  expect(next).toContain('卡顿')
  expect(next).not.toContain('闪退')
})

test('an error without the server is told once when it is back, and the app stays usable', async () => {
  await anna.open()
  await anna.seesHome()
  expect([await arrived('error'), await arrived('crash')]).toEqual([[], []])
  await world.killServer()
  await anna.page.evaluate(() => {
    setTimeout(() => {
      throw new Error('thrown by the journey')
    })
  })
  await anna.startBill()
  await world.startServer()
  const once = [expect.stringContaining('thrown by the journey')]
  await soon(async () => expect([await arrived('error'), await arrived('crash')]).toEqual([once, once]))
  expect(anna.problems.splice(0)).toEqual(once)
})
