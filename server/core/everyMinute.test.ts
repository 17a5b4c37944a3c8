import { expect, test } from 'vitest'
import { startTestServer } from '../testing'
import { beginDueWork } from './everyMinute'

test('one thing that fails stops no other, and is named', async () => {
  const server = await startTestServer()
  const { id } = await server.aPerson()
  const names = server.services.db.updateTable('user').where('id', '=', id)
  const work = server.due(async ({ one }) => {
    await one('rule 9', () => Promise.reject(new Error('broken')))
    await one('rule 10', (change) => change.updateTable('user').set({ nickname: 'done' }).execute())
  }, '')
  await expect(work).rejects.toThrow('rule 9 failed: Error: broken')
  expect(await names.returning('nickname').set({ gender: 1 }).executeTakeFirst()).toEqual({
    nickname: 'done',
  })
  await server.stop()
})

test('what has gathered while no server ran holds nobody up, and all else is done before the first call', async () => {
  const server = await startTestServer()
  const done: string[] = []
  const endless = () => new Promise<void>(() => {})
  await beginDueWork(
    server.api,
    [
      ['short', async () => void done.push('short')],
      ['endless', endless],
    ],
    10,
  )
  expect(done).toEqual(['short'])
  await server.stop()
})
