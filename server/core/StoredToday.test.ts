import { statfsSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { sql } from 'kysely'
import { expect, test, vi } from 'vitest'
import { openDatabase } from './database'
import { StoredToday } from './StoredToday'

vi.mock('node:fs', async (load) => {
  const fs = await load<typeof import('node:fs')>()
  return { ...fs, statfsSync: vi.fn(fs.statfsSync) }
})

test('whoever has brought much into the book within a day brings no more, but still enters a bill', async () => {
  const db = await openDatabase(null)
  const stored = new StoredToday(tmpdir())
  const store = (bringsMany: boolean, rows: number, userId = 1, address = '192.0.2.1') =>
    db.transaction().execute((change) =>
      stored.count(userId, change, { size: 100, bringsMany, address }, async () => {
        await sql`update sqlite_sequence set seq = seq + ${rows} where name = 'bill'`.execute(change)
        return 'stored'
      }),
    )
  await sql`insert into sqlite_sequence (name, seq) values ('bill', 0)`.execute(db)
  await store(true, 600_000)
  await expect(store(true, 1)).rejects.toThrow('今天保存的内容太多啦')
  expect(await store(false, 1_500_000)).toBe('stored')
  await expect(store(false, 1)).rejects.toThrow('今天保存的内容太多啦')
  // All who call from one address bring no more than so much together, but nobody keeps the others from a usual file.
  await store(true, 600_000, 2)
  await store(false, 2_000_000, 2)
  expect(await store(true, 30_000, 3)).toBe('stored')
  await expect(store(true, 1, 3)).rejects.toThrow('今天保存的内容太多啦')
  expect(await store(false, 1, 3)).toBe('stored')
  expect(await store(true, 1, 3, '192.0.2.2')).toBe('stored')
  // However little each change writes.
  for (let count = 0; count < 20_000; count += 1) await store(false, 0, 4)
  await expect(store(false, 0, 4)).rejects.toThrow('今天保存的内容太多啦')
  await db.destroy()
})

test('the last of the disk is left for single bills: nobody brings many, nor changes something all day', async () => {
  const disk = { ...statfsSync(tmpdir()), bsize: 4096 }
  vi.mocked(statfsSync).mockReturnValue({ ...disk, bavail: 200_000 })
  const db = await openDatabase(null)
  const stored = new StoredToday(tmpdir())
  const store = (bringsMany: boolean, rows = 0, userId = 1) =>
    db.transaction().execute((change) =>
      stored.count(userId, change, { size: 100, bringsMany, address: '192.0.2.1' }, async () => {
        await sql`update sqlite_sequence set seq = seq + ${rows} where name = 'bill'`.execute(change)
        return 'stored'
      }),
    )
  await sql`insert into sqlite_sequence (name, seq) values ('bill', 0)`.execute(db)
  await expect(store(true)).rejects.toThrow('the disk is nearly full')
  // A scheduled bill that begins a year ago.
  for (let count = 0; count < 28; count += 1) await store(false, 366, 2)
  await expect(store(false, 366, 2)).rejects.toThrow('今天保存的内容太多啦')
  for (let count = 0; count < 2000; count += 1) expect(await store(false)).toBe('stored')
  await expect(store(false)).rejects.toThrow('今天保存的内容太多啦')
  vi.mocked(statfsSync).mockReturnValue({ ...disk, bavail: 300_000 })
  expect([await store(true), await store(false)]).toEqual(['stored', 'stored'])
  await db.destroy()
})

test('while the disk fills up nobody takes more of it by short calls that write much than by files', async () => {
  const disk = { ...statfsSync(tmpdir()), bsize: 4096 }
  const db = await openDatabase(null)
  const stored = new StoredToday(tmpdir())
  const store = (megabytes: number) =>
    db.transaction().execute((change) =>
      stored.count(1, change, { size: 100, bringsMany: false, address: null }, async () => {
        await sql`insert into phone_report (id, kind, device_id, content, at)
          values (${crypto.randomUUID()}, 'log', '', hex(zeroblob(${megabytes * 512 * 1024})), 0)`.execute(
          change,
        )
      }),
    )
  vi.mocked(statfsSync).mockReturnValue({ ...disk, bavail: 1_000_000 })
  await store(60)
  await expect(store(1)).rejects.toThrow('今天保存的内容太多啦')
  vi.mocked(statfsSync).mockReturnValue({ ...disk, bavail: 20_000_000 })
  await store(1)
  await db.destroy()
})
