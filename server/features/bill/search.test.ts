import { afterAll, beforeAll, expect, test } from 'vitest'
import type { FlowSearchResultModel } from '../../../shared/records/bill'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'

let server: TestServer
let anna: Person
let ben: Person
beforeAll(async () => {
  server = await startTestServer()
  ;({ anna, ben } = await server.aPair())
  await anna.send('POST', '/api/asset', { name: 'Visa', type_name: '银行卡', balance: 0 })
  const bills = [
    { remark: '100% Café', amount: 100, amount_user: anna.id, date: '2026-12-05' },
    { remark: 'a_b', amount: 200, amount_user: ben.id, date: '2026-12-31' },
    { remark: '早饭', amount: 300, amount_user: null, date: '2027-01-01', asset_id: 1 },
    { remark: '', amount: 400, amount_user: anna.id, flow_type: 'income', amount_type: '工资' },
  ]
  for (const bill of bills) await anna.send('POST', '/api/flows', aBill(bill))
})
afterAll(() => server.stop())

const search = (person: Person, body: object) =>
  person.send<FlowSearchResultModel>('POST', '/api/flows/search', { page: 1, page_size: 3000, ...body })

test.each([
  [{ keyword: '%' }, [100]],
  [{ keyword: '_' }, [200]],
  [{ keyword: 'CAFÉ' }, [100]],
  [{ keyword: 'visa' }, [300]],
  [{ keyword: '餐饮' }, [300, 200, 100]],
  [{ keyword: '饭餐' }, []],
  [{ keyword: null, flow_type: 'income', amount_type: null }, [400]],
  [{ amount_type: ['工资', '购物'] }, [400]],
  [{ year: 2026, month: 12, flow_type: 'expense' }, [200, 100]],
  [{ year: 2027 }, [300]],
  [{ start_date: '2026-12-31' }, [300, 200]],
  [{ end_date: '2026-12-30', flow_type: 'expense' }, [100]],
  [{ min_amount: 200, max_amount: 300 }, [300, 200]],
  [{ min_amount: 400 }, [400]],
  [{ amount_user: -1 }, [300]],
  [{ amount_user: -2 }, [300]],
])('%o finds the bills of %j cents', async (body, amounts) => {
  const { data } = await search(ben, body)
  expect(data.list.flatMap(({ list }) => (list ?? []).map(({ amount }) => amount))).toEqual(amounts)
})

test('counts and totals are those of the page, the owner is a user of the pair', async () => {
  expect((await search(ben, { page_size: 2 })).data).toMatchObject({ expense_count: 2, total_expense: 500 })
  expect((await search(ben, { page_size: 2, page: 2 })).data).toMatchObject({
    expense_count: 1,
    income_count: 1,
    total_expense: 100,
    total_income: 400,
    list: [{ date: '2026-12-05', income: 400, expense: 100, list: [{}, {}] }],
  })
  expect((await search(ben, { amount_user: anna.id })).data).toMatchObject({ total_expense: 100 })
  const stranger = await server.aPerson()
  expect((await search(stranger, { keyword: '' })).data.list).toEqual([])
  expect(await search(stranger, { amount_user: anna.id })).toMatchObject({ code: 400, data: null })
})

test.each([{ page: -1 }, { page_size: 3001 }, { start_date: 'soon' }, { min_amount: '5' }])(
  '%o is refused',
  async (body) => {
    expect(await search(ben, body)).toMatchObject({ code: 400, data: null })
  },
)

test('the receipt of a day has one line per category on each side', async () => {
  for (const amount of [10, 20]) {
    await anna.send('POST', '/api/flows', aBill({ amount, amount_user: anna.id, date: '2026-12-05' }))
  }
  const { data } = await ben.send('GET', '/api/flows/receipt?date=2026-12-05')
  expect(data).toMatchObject({
    date: '2026-12-05',
    self_detail: { amounts: [], balance: 0 },
    match_detail: { amounts: [], income: 0 },
    other_detail: {
      amounts: [
        { amount_type: '工资', count: 1, sub_total: 400 },
        { amount_type: '餐饮', count: 3, sub_total: -130 },
      ],
      income: 400,
      expense: 130,
      balance: 270,
    },
    total_balance: 270,
    total_store: 0,
  })
  const again = await anna.send('GET', '/api/flows/receipt?date=2026-12-05')
  expect(again.data.receipt_number).toBe(data.receipt_number)
})

test('a saving record is deleted as such, and only there', async () => {
  const { data: bill } = await anna.send('POST', '/api/flows', aBill({ amount_user: anna.id }))
  const path = `/api/plan/record/${bill.id}`
  expect((await anna.send('DELETE', path)).code).toBe(404)
  await server.services.db
    .updateTable('bill')
    .set({ flow_type: 'store' })
    .where('id', '=', Number(bill.id))
    .execute()
  const stranger = await server.aPerson()
  expect((await stranger.send('DELETE', path)).code).toBe(404)
  expect((await anna.send('DELETE', `/api/flows/${bill.id}`)).code).toBe(400)
  const { data } = await ben.send('GET', '/api/flows?year=2026&month=12')
  expect(data).toMatchObject({ total_store: 1250 })
  expect((await ben.send('DELETE', path)).code).toBe(200)
  expect((await ben.send('GET', `/api/flows/${bill.id}`)).code).toBe(404)
})

test('a day has the bills of both, of all kinds that are listed', async () => {
  const { anna, ben } = await server.aPair()
  await anna.send('POST', '/api/flows', aBill({ amount: 1 }))
  await ben.send('POST', '/api/flows', aBill({ amount: 2, flow_type: 'income', amount_type: '工资' }))
  await ben.send('POST', '/api/flows', aBill({ amount: 3, date: '2026-12-06' }))
  const onDay = async (day: string) =>
    (await anna.send<{ list: { amount: number }[] }>('GET', `/api/flows/date?date=${day}`)).data?.list
  expect((await onDay('2026-12-05'))?.map(({ amount }) => amount)).toEqual([2, 1])
  expect(await onDay('2026-12-07')).toEqual([])
  expect(await onDay('2026-02-30')).toBeUndefined()
})
