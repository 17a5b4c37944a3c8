import { expect, test } from 'vitest'
import type { MonthSummaryModel } from '../../../../shared/records/bill'
import { aBill, type Person } from '../../../testing'
import { read, server } from './testing'

const days = 'start_date=2026-12-01&end_date=2026-12-31'
const remark = '和妈妈一起去菜市场买菜还有水果和鱼'

const balancesOf = async (person: Person) => {
  const { data } = await person.send<{ list: { id: number; balance: number }[] }>('GET', '/api/assets')
  return data.list
}

/** Each with an account of the same name, a bill of Anna, one of Ben, and a shared one that Ben has paid. */
async function aBook() {
  const pair = await server.aPair()
  const { anna, ben } = pair
  const accountOf = async (person: Person) => {
    await person.send('POST', '/api/asset', { name: '现金', type_name: '现金', icon: '', balance: 100_00 })
    return (await balancesOf(person))[0]?.id
  }
  const [hers, his] = [await accountOf(anna), await accountOf(ben)]
  await anna.send('POST', '/api/flows', aBill({ amount: 1_00, amount_user: anna.id, asset_id: hers, remark }))
  await ben.send('POST', '/api/flows', aBill({ amount: 2_00, amount_user: ben.id, asset_id: his }))
  await ben.send('POST', '/api/flows', aBill({ amount: 4_00, amount_user: -1, asset_id: his }))
  return pair
}

async function exported(person: Person): Promise<Blob> {
  const headers = { Authorization: `Bearer ${person.token}` }
  return (await fetch(`${server.address}/api/flows/export?${days}`, { headers })).blob()
}

interface Found extends Record<string, unknown> {
  datetime: string
  in_book: boolean
}

const billsIn = async (person: Person, file: Blob | string) =>
  (await read(file, 'bills.csv', person)).data.list.flatMap(({ flows }) => flows as Found[])

const save = (person: Person, found: Found[]) =>
  person.send('POST', '/api/flows/import/batch', {
    list: found.map((bill) => ({ ...bill, date: bill.datetime, flow_time: bill.datetime })),
  })

async function billsOf(person: Person) {
  const { data } = await person.send<MonthSummaryModel>('GET', '/api/flows?year=2026&month=12')
  return (data.list ?? [])
    .flatMap(({ list }) => list ?? [])
    .map(({ amount, amount_user, asset_name, remark }) => ({ amount, amount_user, asset_name, remark }))
    .toSorted((one, other) => one.amount - other.amount)
}

test('a cleared month comes back from its export as it was', async () => {
  const { anna, ben } = await aBook()
  const before = [await billsOf(anna), await balancesOf(anna)]
  const file = await exported(anna)
  const again = await billsIn(anna, file)
  expect(again.map(({ in_book }) => in_book)).toEqual([true, true, true])

  await anna.send('DELETE', `/api/flows/batch?${days}`)
  await save(anna, await billsIn(anna, file))
  expect([await billsOf(anna), await balancesOf(anna)]).toEqual(before)
  // Nobody moves an account of somebody else.
  expect(await balancesOf(ben)).toMatchObject([{ balance: 100_00 }])
})

test.each(['|', ';', '\t', '\0'])(
  'whatever the partner writes, an export can be read again: %j',
  async (sign) => {
    const { anna, ben } = await server.aPair()
    await ben.send('POST', '/api/flows', aBill({ remark: `a${sign}`.repeat(50) }))
    expect(await billsIn(anna, await exported(anna))).toMatchObject([{ in_book: true }])
  },
)

async function matchAnew(person: Person): Promise<void> {
  await person.send('DELETE', '/api/match')
  const carl = await server.aPerson()
  const { code } = (await carl.send<{ code: string }>('GET', '/api/match/code')).data
  await person.send('POST', '/api/match', { code })
}

test('a file and the earlier match that it tells of bring each bill once, whichever comes first', async () => {
  const { anna } = await aBook()
  const file = await exported(anna)
  await matchAnew(anna)
  const [, ...others] = await billsIn(anna, file)
  await save(anna, others)
  const { histories } = (await anna.send<{ histories: { match_id: number }[] }>('GET', '/api/flows/history'))
    .data
  const bring = () => anna.send('POST', '/api/flows/history', { match_id: histories[0]?.match_id })
  expect([(await bring()).data, (await bring()).data]).toEqual([{ count: 1 }, { count: 0 }])
  expect((await billsIn(anna, file)).map(({ in_book }) => in_book)).toEqual([true, true, true])
})

test('what each of the two has paid at the same minute stays two bills', async () => {
  const { anna, ben } = await server.aPair()
  for (const person of [anna, ben]) await person.send('POST', '/api/flows', aBill({ amount_user: person.id }))
  const file = await exported(anna)
  await anna.send('DELETE', '/api/match')
  const { code } = (await ben.send<{ code: string }>('GET', '/api/match/code')).data
  await anna.send('POST', '/api/match', { code })
  await save(
    anna,
    (await billsIn(anna, file)).filter(({ amount_user }) => amount_user === anna.id),
  )
  const { histories } = (await anna.send<{ histories: { match_id: number }[] }>('GET', '/api/flows/history'))
    .data
  await anna.send('POST', '/api/flows/history', { match_id: histories[0]?.match_id })
  expect((await billsOf(anna)).map(({ amount_user }) => amount_user).toSorted()).toEqual(
    [anna.id, ben.id].toSorted(),
  )
})

test('an export tells whose its bills are to whoever imports it, and in whatever book', async () => {
  const { anna, ben } = await aBook()
  const file = await exported(anna)
  const owners = async (person: Person) => {
    const found = await billsIn(person, file)
    return found
      .toSorted((one, other) => Number(one.amount) - Number(other.amount))
      .map(({ amount_user, asset_id }) => [amount_user, Boolean(asset_id)])
  }
  const ofBoth = [null, false]
  expect(await owners(anna)).toEqual([[anna.id, true], [ben.id, false], ofBoth])
  expect(await owners(ben)).toEqual([
    [anna.id, false],
    [ben.id, true],
    [null, true],
  ])

  await matchAnew(anna)
  expect(await owners(anna)).toEqual([[anna.id, true], [anna.id, false], ofBoth])
  const before = await balancesOf(anna)
  await save(anna, await billsIn(anna, file))
  expect(await balancesOf(anna)).toEqual(before)
})

test('an older export, which doesn’t name the two, is the importer’s own', async () => {
  const { anna, ben } = await aBook()
  const found = await billsIn(
    anna,
    `时间,收支类型,类别,金额,归属,账户,备注
2026-12-07 20:15,支出,蔬菜,42.80,共同,,${remark}
2026-12-06 15:00,支出,娱乐,90.00,对方,现金,电影票
2026-12-05 23:00,收入,奖金,1000.00,自己,现金,`,
  )
  expect(found).toMatchObject([
    { amount_user: null, remark },
    { amount_user: ben.id, asset_name: '现金' },
    { amount_user: anna.id, asset_id: expect.any(Number) },
  ])
  expect(found[1]).not.toHaveProperty('asset_id')
})

test('a category that the book lacks stays as a bill’s name, beside whatever note says nothing alone', async () => {
  const { anna } = await server.aPair()
  const note = '人少，八点就收摊回家了，明天早点出门占位置'
  const found = await billsIn(
    anna,
    `时间,收支类型,类别,金额,归属,账户,备注
2026-12-07 20:15,支出,电影,88.00,共同,,
2026-12-06 15:00,支出,房租,2600.00,共同,,12月
2026-12-05 23:00,收入,营业额,1000.00,自己,,${note}
2026-12-04 23:00,支出,娱乐,30.00,自己,,
2026-12-03 23:00,支出,其他,50.00,自己,,罚款`,
  )
  expect(found.map(({ remark, amount_type }) => [remark, amount_type])).toEqual([
    ['电影', '娱乐'],
    ['12月房租', '住房'],
    [note, '兼职'],
    ['', '娱乐'],
    ['罚款', '其他'],
  ])
})
