import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { addDays, formatDate } from '../../../shared/dates'
import type { CategoryTypesV3Model } from '../../../shared/records/category'
import { AppWidgetType } from '../../../shared/records/widget'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'

let server: TestServer
let anna: Person
let ben: Person
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())
beforeEach(async () => {
  ;({ anna, ben } = await server.aPair())
})

const { mid, small1, small2 } = AppWidgetType
const paths = { middle: '/api/widget/quick/middle', small: '/api/widget/quick/small' }

interface Widget {
  id: number
  name: string
  image: string
  expense_today: number
  items: { amount_type_id: number; amount_type_name: string; amount_type_icon: string; flow_type: string }[]
}

async function widgetsOf(person: Person) {
  const { data } = await person.send<Record<'small_quick' | 'middle_quick', Widget[]>>('GET', '/api/widgets')
  return { small: data.small_quick, middle: data.middle_quick }
}
const namesOn = (widget?: Widget) => widget?.items.map(({ amount_type_name }) => amount_type_name)

async function categoryIds(person: Person, ...names: string[]): Promise<number[]> {
  const { data } = await person.send<{ types_v3: CategoryTypesV3Model }>('GET', '/api/configs/v2')
  const { expense, income } = data.types_v3
  const all = [...expense.active, ...income.active]
  return names.map((name) => all.find((category) => category.name === name)?.id ?? 0)
}

const aWidget = ({ image }: AppWidgetType, ids: number[]) => ({
  amount: 0,
  name: '',
  image,
  items: ids.map((amount_type_id) => ({ amount_type_id, amount_type_name: '', amount_type_icon: '' })),
})
async function add(person: Person, type: AppWidgetType, ...names: string[]): Promise<number> {
  const body = aWidget(type, await categoryIds(person, ...names))
  return (await person.send<{ id: number }>('POST', paths[type.family], body)).data.id
}

test('a widget tells what both have spent today, and its categories as they are now', async () => {
  const id = await add(anna, mid, '购物', '工资')
  const today = formatDate(new Date())
  const bills: [Person, Record<string, unknown>][] = [
    [anna, { amount: 1250, date: today }],
    [ben, { amount: 300, date: today }],
    [ben, { amount: 99, date: today, flow_type: 'income', amount_type: '工资' }],
    [anna, { amount: 7, date: addDays(today, -1) }],
  ]
  for (const [person, bill] of bills) await person.send('POST', '/api/flows', aBill(bill))
  const [shopping] = await categoryIds(ben, '购物')
  const icon = `${server.address}/icons/pizza.svg`
  await ben.send('PUT', `/api/config/type/${shopping}`, { name: '披萨', icon })

  const { middle, small } = await widgetsOf(anna)
  expect(small).toEqual([])
  expect(middle).toEqual([
    {
      id,
      name: '我的组件1',
      image: mid.image,
      expense_today: 1550,
      items: [
        { amount_type_id: shopping, amount_type_name: '披萨', amount_type_icon: icon, flow_type: 'expense' },
        expect.objectContaining({ amount_type_name: '工资', flow_type: 'income' }),
      ],
    },
  ])
})

test('a changed widget keeps its name, and an answer that got lost makes no second one', async () => {
  const [food = 0, shopping = 0] = await categoryIds(anna, '餐饮', '购物')
  const again = { 'X-Request-ID': 'new-widget' }
  for (const ids of [[food], [food], [food, shopping]])
    await anna.send('POST', paths.small, aWidget(small2, ids), again)
  await add(anna, small1, '交通')
  const [first] = (await widgetsOf(anna)).small
  expect(namesOn(first)).toEqual(['餐饮', '购物'])
  await anna.send('PUT', `${paths.small}/${first?.id}`, aWidget(small2, [shopping]))
  const { small } = await widgetsOf(anna)
  expect(small.map((widget) => [widget.name, namesOn(widget)])).toEqual([
    ['我的组件1', ['购物']],
    ['我的组件2', ['交通']],
  ])
  await anna.send('DELETE', `/api/widget/${first?.id}`)
  expect((await widgetsOf(anna)).small).toHaveLength(1)
})

test('a deleted category leaves the widgets, and one without any goes', async () => {
  await add(anna, mid, '餐饮', '购物')
  await add(anna, small1, '购物')
  const [from_type_id, to_type_id] = await categoryIds(ben, '购物', '餐饮')
  await ben.send('POST', '/api/config/type/delete', { from_type_id, to_type_id, transfer_type: 3 })
  const { middle, small } = await widgetsOf(anna)
  expect([middle.map(namesOn), small]).toEqual([[['餐饮']], []])
})

test('the categories follow into another book and back', async () => {
  const alone = await server.aPerson()
  const other = await server.aPerson()
  for (const person of [alone, other]) await person.send('POST', '/api/match/virtual', { days: 3 })
  await add(alone, mid, '餐饮', '工资')
  await add(other, small1, '购物')
  const areInBook = async (person: Person) => {
    const { middle, small } = await widgetsOf(person)
    const items = [...middle, ...small].flatMap(({ items }) => items)
    const names = items.map(({ amount_type_name }) => amount_type_name)
    expect(items.map(({ amount_type_id }) => amount_type_id)).toEqual(await categoryIds(person, ...names))
    return names
  }
  const { data: code } = await alone.send('GET', '/api/match/code')
  expect((await other.send('POST', '/api/match', code)).code).toBe(200)
  expect([await areInBook(alone), await areInBook(other)]).toEqual([['餐饮', '工资'], ['购物']])
  // One that only the partner had.
  const supper = { name: '夜宵', icon: `${server.address}/icons/pizza.svg`, flow_type: 'expense' }
  await other.send('POST', '/api/config/type', supper)
  await add(alone, small1, '夜宵')
  expect((await other.send('DELETE', '/api/match')).code).toBe(200)
  expect([await areInBook(alone), await areInBook(other)]).toEqual([['餐饮', '工资', '夜宵'], ['购物']])
})

test('what is wrong is refused with a word, and changes nothing', async () => {
  const id = await add(anna, small1, '餐饮')
  const before = await widgetsOf(anna)
  const alone = await server.aPerson()
  const [food = 0] = await categoryIds(anna, '餐饮')
  const [theirs = 0] = await categoryIds(alone, '餐饮')
  const wrong: [Person, keyof typeof paths, object, string][] = [
    [alone, 'small', aWidget(small1, [theirs]), '匹配搭子'],
    [anna, 'small', aWidget(small1, []), '请完善'],
    [anna, 'small', aWidget(small2, [food, food, food]), '最多放2个'],
    [anna, 'middle', aWidget(mid, Array(5).fill(food)), '最多放4个'],
    [anna, 'middle', aWidget(mid, [food, theirs]), '类目已被删除'],
    [anna, 'middle', aWidget(small1, [food]), '样式不正确'],
    [anna, 'small', aWidget(mid, [food]), '样式不正确'],
  ]
  for (const [person, family, body, word] of wrong) {
    const refused = { code: 400, msg: expect.stringContaining(word) }
    expect(await person.send('POST', paths[family], body)).toMatchObject(refused)
    expect(await person.send('PUT', `${paths[family]}/${id}`, body)).toMatchObject(refused)
  }
  expect(await widgetsOf(anna)).toEqual(before)
})

test('nobody else sees or changes a widget, and it goes with the account', async () => {
  const id = await add(anna, small1, '餐饮')
  const { anna: third } = await server.aPair()
  for (const person of [ben, third]) {
    expect(await widgetsOf(person)).toEqual({ small: [], middle: [] })
    const body = aWidget(small1, await categoryIds(person, '购物'))
    expect((await person.send('PUT', `${paths.small}/${id}`, body)).code).toBe(404)
    expect((await person.send('DELETE', `/api/widget/${id}`)).code).toBe(404)
  }
  expect((await widgetsOf(anna)).small.map(namesOn)).toEqual([['餐饮']])
  await anna.send('DELETE', '/api/match')
  await anna.send('DELETE', '/api/user')
  const left = server.services.db.selectFrom('widget').select('id').where('user_id', '=', anna.id)
  expect(await left.execute()).toEqual([])
})
