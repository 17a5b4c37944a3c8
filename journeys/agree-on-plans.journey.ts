import { expect, test } from 'vitest'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

/** Anna has made "新沙发", for a wish, "年夜饭" and "学吉他"; Ben has to agree. */
inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.samplePair())
})

test('who is asked says no, and the other one reads it at once', async () => {
  await anna.openPlans()
  await anna.plan('新沙发').click()
  await anna.sees('等待对方确认')
  await ben.savingsDot.waitFor()
  await ben.openPlans()
  await ben.plan('新沙发').click()
  await ben.choose('删除')
  await ben.answer('确认')
  await ben.plan('年夜饭').waitFor()
  await ben.plan('新沙发').waitFor({ state: 'detached' })
  await anna.sees('计划已经取消')
  await anna.answer('确认')
  await anna.plan('新沙发').waitFor({ state: 'detached' })
  for (const phone of [anna, ben]) {
    await phone.openPond()
    await phone.wish('新沙发').click()
    await phone.button('一起存钱实现').waitFor()
    await phone.answer('关闭')
    await phone.tap('收起心愿池')
  }
})

test('who is asked changes it, and now the other one has to agree, whose book shows that by itself', async () => {
  await anna.plan('年夜饭').click()
  await anna.sees('等待对方确认')
  await ben.plan('年夜饭').click()
  await ben.choose('编辑')
  await ben.tap('¥1600.00')
  for (const key of '3000') await ben.button(key).click()
  await ben.tap('保存')
  await ben.tap('开启计划')
  await ben.sees('等待对方确认')

  await anna.sees('¥3000.00')
  await anna.tap('开启计划')
  for (const phone of [anna, ben]) {
    await phone.button('开始存钱').waitFor()
    await phone.tap('回到首页')
    await phone.plan('年夜饭', '去存钱').waitFor()
  }
})

test('a plan that was confirmed meanwhile opens instead of being deleted', async () => {
  await anna.plan('学吉他').click()
  await anna.sees('等待对方确认')
  await ben.plan('学吉他').click()
  await ben.tap('开启计划')
  await ben.button('开始存钱').waitFor()

  await anna.choose('删除')
  await anna.page.getByRole('region', { name: '存钱进度' }).waitFor()
  await anna.tap('返回')
  await ben.tap('回到首页')
  for (const phone of [anna, ben]) await phone.plan('学吉他', '去存钱').waitFor()
})

test('pictures of plans come when they are in sight: those of hundreds would have the app stand still', async () => {
  const db = await world.database()
  const { id: _, ...plan } = await db.selectFrom('plan').selectAll().limit(1).executeTakeFirstOrThrow()
  const many = Array.from({ length: 30 }, (_, index) => ({
    ...plan,
    wish_id: null,
    is_confirmed: 0,
    name: `计划${index}`,
    cover: `/files/cover${index}.png`,
  }))
  await db.insertInto('plan').values(many).execute()
  const covers = new Set<string>()
  ben.page.on('request', (call) => call.url().includes('/files/cover') && covers.add(call.url()))
  await ben.page.reload()
  await ben.openPlans()
  await ben.plan('计划0').waitFor()
  await soon(async () => expect(covers.size).toBeGreaterThan(0))
  expect(covers.size).toBeLessThan(10)
})
