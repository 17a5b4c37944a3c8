import { expect, test } from 'vitest'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import { phonePhoto } from './photo'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (begun) => {
  world = begun
  ;({ anna, ben } = await world.samplePair())
})

const pull = async ({ page }: Phone, x: number, y: number) => {
  await page.mouse.move(60, 620)
  await page.mouse.down()
  await page.mouse.move(60 + x, 620 + y, { steps: 8 })
  await page.mouse.up()
}
const leftOf = async (phone: Phone, wish: string) => (await phone.wish(wish).boundingBox())?.x ?? Number.NaN

test('the pond closes after the first sight; arrow and pull open and close it, and aside only bubbles move', async () => {
  // For a second, in which a busy machine may draw nothing.
  const isOpen = anna.page.evaluate(
    () =>
      new Promise<void>((seen) => {
        const look = () =>
          document.querySelector('[aria-label="收起心愿池"]')?.checkVisibility() ? seen() : undefined
        new MutationObserver(look).observe(document, { attributes: true, childList: true, subtree: true })
      }),
  )
  await Promise.all([isOpen, anna.savingsTab.click()])
  await anna.tap('展开心愿池')
  await anna.button('收起心愿池').waitFor()

  const before = await leftOf(anna, '一起去看海')
  await pull(anna, 60, 10)
  await soon(async () => expect(await leftOf(anna, '一起去看海')).toBeGreaterThan(before + 40))
  await anna.button('收起心愿池').waitFor()

  const arrow = async () => (await anna.button(/心愿池$/).boundingBox())?.y ?? 0
  const open = await arrow()
  await pull(anna, 0, -200)
  await soon(async () => expect(await arrow()).toBeCloseTo(open, 0))
  await pull(anna, 0, -400)
  await anna.button('展开心愿池').waitFor()
  await soon(async () => expect(await arrow()).toBeLessThan(150))
})

test('a wish floats on both phones; what is made while another one leaves stays', async () => {
  for (const phone of [anna, ben]) await phone.openPond()
  await anna.writeWish('看极光', '19.99')
  await anna.tap('更换图片')
  await anna.tap('上传图片')
  await anna.chooseFiles(() => anna.answer('下一步'), await phonePhoto(anna.page))
  await anna.tap('完成')
  await anna.field('预计什么时候去实现这个心愿？').click()
  await anna.tap('确定')
  await anna.tap('保存')
  for (const phone of [anna, ben]) {
    await phone.wish('看极光').click()
    const note = phone.page.getByRole('article', { name: '看极光' })
    await note.getByText('¥19.99').waitFor()
    expect(await note.locator('img').first().getAttribute('src')).toContain('/files/')
  }
  await anna.answer('关闭')

  await anna.writeWish('养只猫', '300')
  await ben.answer('删除心愿')
  await ben.answer('确认')
  await ben.page.getByRole('article', { name: '看极光' }).waitFor({ state: 'detached' })
  await anna.tap('保存')
  for (const phone of [anna, ben]) {
    await phone.wish('看极光').waitFor({ state: 'detached' })
    await phone.wish('养只猫').waitFor()
  }
  await anna.page.waitForTimeout(2500)
  for (const phone of [anna, ben]) expect(await phone.wish('养只猫').count()).toBe(1)
})

test('an impatient tap on a slow connection makes one wish', async () => {
  await anna.writeWish('学吉他', '88')
  await world.tapImpatiently(anna, '保存')
  await ben.wish('学吉他').waitFor()
  await anna.wish('学吉他').waitFor()
  expect(await ben.wish('学吉他').count()).toBe(1)
})

test('a wish that has come true keeps its story, also when the server was away at first', async () => {
  const story = '海'.repeat(80)
  await anna.wish('养只猫').click()
  await anna.answer('完成心愿')
  await anna.page.getByPlaceholder('来记录').fill(`${story}！`)
  await world.killServer()
  await anna.tap('确定完成')
  await anna.sees('请检查网络连接~')
  await world.startServer()
  await anna.tap('确定完成')
  await anna.sees('成功完成心愿')
  for (const phone of [anna, ben]) {
    await phone.wish('养只猫').waitFor({ state: 'detached' })
    await phone.page.getByRole('tab', { name: '已完成' }).click()
    await phone.wish('养只猫').click()
    await phone.page.getByRole('article', { name: '养只猫' }).getByText(story).waitFor()
  }
})
