import { expect, test } from 'vitest'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import { takesTouch } from './patientClicks'
import { phonePhoto } from './photo'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(
  async (started) => {
    world = started
    ;({ anna, ben } = await world.pair())
  },
  { isForDevelopers: true },
)

const panel = () => anna.screen('图片备注')
/** The editor's button with the number of pictures. */
const entry = (count: number) => anna.button('图片备注').filter({ hasText: String(count) })

async function pickTwoPhotos(tap: () => Promise<void>): Promise<void> {
  const photo = await phonePhoto(anna.page)
  await anna.chooseFiles(tap, [photo, photo])
}

async function editBill(): Promise<void> {
  await anna.tap('更多操作')
  await anna.answer('编辑')
  await anna.button('保存').waitFor()
  await anna.tap('图片备注')
}

const bensPhotos = () => ben.screen('账单详情').getByRole('button', { name: /^照片/ }).locator('img')
/** Whether each picture of the open bill has come. */
const hasBenPhotos = () =>
  bensPhotos().evaluateAll((images: HTMLImageElement[]) => images.map(({ naturalWidth }) => naturalWidth > 0))
const benSees = (count: number) => expect.poll(hasBenPhotos).toEqual(Array(count).fill(true))

test('the partner sees that a bill has pictures, and swipes through them', async () => {
  await anna.startBill()
  await anna.fillBill({ category: '餐饮', amount: '88', remark: '聚餐' })
  await pickTwoPhotos(async () => {
    await anna.tap('图片备注')
    await anna.answer('下一步')
  })
  await entry(2).waitFor()
  await anna.tap('保存')

  await ben.bill('聚餐').getByRole('img', { name: '有图片' }).waitFor()
  await ben.bill('聚餐').click()
  await benSees(2)
  const photo = await bensPhotos()
    .first()
    .evaluate(async ({ naturalWidth, naturalHeight, src }: HTMLImageElement) => {
      const content = await (await fetch(src)).text()
      return { naturalWidth, naturalHeight, tellsWhere: content.includes('Exif') }
    })
  expect(photo).toEqual({ naturalWidth: 3024, naturalHeight: 4032, tellsWhere: false })
  await ben.tap('照片 1')
  const preview = ben.screen('照片预览')
  await preview.getByRole('img', { name: '第1张，共2张' }).waitFor()
  await takesTouch(ben.page)
  await ben.page.mouse.move(300, 400)
  await ben.page.mouse.down()
  await ben.page.mouse.move(100, 400, { steps: 5 })
  await ben.page.mouse.up()
  await preview.getByRole('img', { name: '第2张，共2张' }).waitFor()
  await preview.getByRole('button', { name: '返回' }).click()
})

test('a picture whose upload fails stays in the panel, and never gets into the bill', async () => {
  await anna.switchHost('Every second upload fails', true)
  await anna.bill('聚餐').click()
  await editBill()
  await anna.tap('移除照片 1')
  await pickTwoPhotos(() => anna.tap('添加照片'))
  await anna.button('照片 3').waitFor()
  await anna.tap('确定')
  await anna.sees('图片上传失败QAQ,请稍后再试')
  await anna.button('照片 3').waitFor()
  await panel().getByRole('button', { name: '关闭' }).click()
  await entry(2).waitFor()
  await anna.tap('保存')
  await benSees(2)
})

test('a bill that loses all its pictures loses them for both', async () => {
  await editBill()
  for (const _ of [1, 2]) await anna.tap('移除照片 1')
  await anna.tap('确定')
  await panel().waitFor({ state: 'detached' })
  await anna.tap('保存')
  await benSees(0)
})

test('the editor stands still when it shows again', async () => {
  await anna.page.emulateMedia({ reducedMotion: 'no-preference' })
  await anna.tap('更多操作')
  await anna.answer('编辑')
  await anna.button('保存').waitFor()
  // Its panel has risen by then.
  await anna.page.waitForTimeout(600)
  await anna.openLocation('/debug/ui')
  await anna.button('保存').waitFor({ state: 'hidden' })
  const moving = anna.page.waitForFunction(
    () => {
      const editor = document.querySelector<HTMLElement>('main[aria-label=记一笔]')
      return editor?.offsetWidth && [editor.getAnimations({ subtree: true }).length]
    },
    null,
    { polling: 'raf' },
  )
  await anna.page.goBack()
  expect(await (await moving).jsonValue()).toEqual([0])
  await anna.page.emulateMedia({ reducedMotion: 'reduce' })
})
