import { expect, test } from 'vitest'
import { openDatabase } from '../database'
import { up } from './0010-avatars-without-server'

test('only pictures of this server lose the address before their path', async () => {
  const db = await openDatabase(null)
  const avatars = {
    'http://a/files/fenmo/a.png': '/files/fenmo/a.png',
    'https://192.168.1.5:5180/files/a.png': '/files/a.png',
    'https://a.test/faces/files/a.png': 'https://a.test/faces/files/a.png',
    'https://a.test': 'https://a.test',
    '': '',
  }
  const users = Object.keys(avatars).map((avatar) => ({ nickname: '', registered_at: '', avatar }))
  await db.insertInto('user').values(users).execute()
  await up(db)
  const kept = await db.selectFrom('user').select('avatar').orderBy('id').execute()
  expect(kept.map(({ avatar }) => avatar)).toEqual(Object.values(avatars))
  await db.destroy()
})
