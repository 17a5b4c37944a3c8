import { expect, test } from 'vitest'
import { startTestServer } from '../testing'
import { forgetStrangers, recordAttempt } from './attempts'

test('of what strangers have tried the newest is kept, of people all', async () => {
  const server = await startTestServer()
  const { db } = server.services
  const forget = forgetStrangers(db, 10)
  const subjects = async () =>
    (await db.selectFrom('attempt').select('subject').execute()).map(({ subject }) => subject)
  await recordAttempt(db, 'match', 'Anna')
  for (let stranger = 1; stranger <= 15; stranger += 1) await recordAttempt(db, 'sms', `${stranger}`)
  await forget()
  expect(await subjects()).toEqual(['Anna', '6', '7', '8', '9', '10', '11', '12', '13', '14', '15'])
  await recordAttempt(db, 'sms', '16')
  await forget()
  expect((await subjects())[1]).toBe('7')
  await server.stop()
})
