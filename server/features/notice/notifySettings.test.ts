import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { type Person, startTestServer, type TestServer } from '../../testing'
import { notifySettingsOf, wantsToHear } from './notifySettings'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterEach(() => vi.useRealTimers())
afterAll(() => server.stop())

const path = '/api/settings/notify'
const read = async (person: Person) => (await person.send('GET', path)).data
const save = async (person: Person, body: object) => (await person.send('PUT', path, body)).code

test('everything is off at first, and a save changes only what it names', async () => {
  const { anna, ben } = await server.aPair()
  const off = { enable: false, every_time: false, comment: false, birthday: false, assistant: false }
  const reminder = { enable: false, notify_user: null, time: '20:00', content: null }
  expect(await read(anna)).toMatchObject({ ...off, daily: reminder })

  const named = { enable: true, time: '07:05', content: '记账啦', notify_user: ben.id }
  expect(await save(anna, { comment: true, daily: named })).toBe(200)
  expect(await save(anna, { enable: null, comment: null, daily: { time: null, content: '' } })).toBe(200)
  expect(await read(anna)).toMatchObject({ ...off, comment: true, daily: { ...named, content: null } })
  expect(await wantsToHear(server.services.db, anna.id, 'comment')).toBe(false)
  await save(anna, { enable: true })
  expect(await wantsToHear(server.services.db, anna.id, 'comment')).toBe(true)
  expect(await read(ben)).toMatchObject({ ...off, daily: reminder })
})

test('two windows that show the same settings change one each: both changes stay', async () => {
  const anna = await server.aPerson()
  const shown = (await read(anna)) as { daily: object }
  await save(anna, { ...shown, every_time: true, changed: ['every_time'] })
  await save(anna, { ...shown, daily: { ...shown.daily, time: '07:05' }, changed: ['daily.time'] })
  await save(anna, { ...shown, assistant: true, changed: ['assistant'] })
  expect(await read(anna)).toMatchObject({ every_time: true, assistant: true, daily: { time: '07:05' } })
})

test('a reminder names nobody outside the pair, and what is wrong changes nothing', async () => {
  const { anna, ben } = await server.aPair()
  const stranger = await server.aPerson()
  const remindedAfter = async (notify_user: number | null) => {
    await save(anna, { daily: { notify_user: anna.id } })
    await save(anna, { daily: { notify_user } })
    return ((await read(anna)).daily as Record<string, unknown>).notify_user
  }
  expect(await remindedAfter(ben.id)).toBe(ben.id)
  expect(await remindedAfter(null)).toBe(null)
  expect(await remindedAfter(stranger.id)).toBe(null)

  const before = await read(anna)
  for (const wrong of [
    { comment: 1 },
    { daily: { time: '7:05' } },
    { daily: { time: '24:00' } },
    { daily: { content: '记'.repeat(31) } },
  ])
    expect(await save(anna, { enable: true, ...wrong })).toBe(400)
  expect(await read(anna)).toEqual(before)
})

test('a time that has passed when it is set begins tomorrow', async () => {
  const anna = await server.aPerson()
  const saveAt = async (clock: string, body: object) => {
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(`2026-12-05T${clock}:30`) })
    await save(anna, body)
    const settings = await notifySettingsOf(server.services.db, anna.id).executeTakeFirstOrThrow()
    return settings.reminded_until
  }
  expect(await saveAt('09:00', { enable: true, daily: { enable: true } })).toBe('2026-12-05 09:00')
  // Another switch, touched in the minute of the reminder, doesn't take it away.
  expect(await saveAt('20:00', { comment: true, daily: { time: '20:00' } })).toBe('2026-12-05 09:00')
  expect(await saveAt('20:01', { daily: { time: '20:00', enable: false } })).toBe('2026-12-05 20:01')
})
