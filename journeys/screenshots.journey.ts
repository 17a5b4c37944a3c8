import { fileURLToPath } from 'node:url'
import type { FileChooser } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { canReadPictures } from '../server/features/capture/ScreenshotJobs'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import { phonePhoto } from './photo'
import type { World } from './world'

const sample = (name: string) => fileURLToPath(new URL(`../samples/screenshots/${name}.png`, import.meta.url))

// Only a machine that does without the library may leave this out.
describe.skipIf(!canReadPictures() && !process.env.CI)('screenshots of payments', () => {
  let world: World
  let anna: Phone
  let ben: Phone

  inOneWorld(async (started) => {
    world = started
    ;({ anna, ben } = await world.pair())
  })

  const result = () => anna.page.getByRole('main', { name: '识别结果' })

  let isAlbumAllowed = false
  async function openAlbum(): Promise<void> {
    await anna.tap('上传截图')
    if (!isAlbumAllowed) await anna.answer('下一步')
    isAlbumAllowed = true
  }

  async function send(...pictures: Parameters<FileChooser['setFiles']>[0][]): Promise<void> {
    await anna.openLocation('/home/multiple')
    await anna.chooseFiles(openAlbum, pictures.flat() as string[])
    await anna.sees(`已上传${pictures.length}/5`)
    await anna.tap('开始识别')
  }

  async function seesBills(): Promise<void> {
    await result().getByRole('button', { name: '导入' }).waitFor({ timeout: 100_000 })
    // A page takes no touch in its first moment.
    await anna.page.waitForTimeout(350)
  }

  /** From the album to the list of bills. */
  async function read(...names: string[]): Promise<void> {
    await send(...names.map(sample))
    await seesBills()
  }

  const sees = (phone: Phone, expense: string) =>
    soon(async () => expect(await phone.figure('支出')).toContain(expense))
  const bothSee = (expense: string) => Promise.all([anna, ben].map((phone) => sees(phone, expense)))

  test('two that overlap give every bill once; what was corrected counts, what was left out does not', async () => {
    await read('wechat-1', 'wechat-2')
    await anna.tap('编辑 瑞幸咖啡')
    await anna.button('保存').waitFor()
    await anna.page.waitForTimeout(350)
    await anna.tap('清空')
    await anna.button('9').click()
    await anna.tap('保存')
    await result().getByText('-¥9.00').waitFor()
    await result().getByRole('checkbox', { name: '选择 地铁出行' }).click({ force: true })
    // 695.58 in all, 7.90 and 4.00 less.
    await anna.tap('导入')
    await anna.sees('导入成功')
    // The pictures are of December, and home begins with the month of the newest bill.
    for (const phone of [anna, ben]) await phone.open()
    await bothSee('683.68')
    for (const phone of [anna, ben]) await phone.bill('瑞幸咖啡').getByText('-¥9.00').waitFor()

    await anna.page.reload()
    await anna.tap('我的')
    await anna.tap('懒人记账')
    await anna.button('上传截图').waitFor()
  })

  test('an impatient tap and a lost answer book nothing twice', async () => {
    await read('bank')
    const listenAgain = await anna.loseAnswers('/api/flow_batch')
    await anna.tap('导入')
    await sees(ben, '4769.78')
    await listenAgain()
    await anna.tap('编辑 新华书店')
    await anna.button('保存').waitFor()
    await anna.page.waitForTimeout(350)
    await anna.tap('清空')
    await anna.button('8').click()
    await anna.tap('保存')
    await anna.setHost('slow', true)
    await anna.tap('导入')
    await anna.page.mouse.click(180, 770)
    await sees(ben, '4709.78')
    await anna.setHost('slow', false)
    await anna.sees('导入成功')
    await bothSee('4709.78')
  })

  test('a reading behind other pages outlives the server and the connection', async () => {
    await send(sample('wechat-1'), sample('alipay'))
    await anna.answer('后台解析')
    // It shows over every page, for as long as the server reads.
    await anna.sees('账单截图解析中......')
    await anna.tellApp({ type: 'systemBack' })
    await anna.openLocation('/asset')
    await anna.screen('资产管理').waitFor()
    await world.killServer()
    await world.startServer()
    await anna.setHost('offline', true)
    await anna.page.waitForTimeout(10_000)
    await anna.setHost('offline', false)
    const banner = anna.page.getByText('账单截图解析成功')
    await banner.waitFor({ timeout: 100_000 })
    await anna.tap('收起解析结果')
    await banner.waitFor({ state: 'detached' })
    await anna.tap('返回')
    await anna.tap('我的')
    await anna.tap('懒人记账')
    await seesBills()
    await anna.tellApp({ type: 'systemBack' })
    await anna.answer('确认')
    await result().waitFor({ state: 'detached' })
    expect(await banner.count()).toBe(0)
  })

  test('a picture without bills leads to the choice of others', async () => {
    await send(await phonePhoto(anna.page))
    await anna.page.getByRole('heading', { name: '账单截图AI解析失败' }).waitFor({ timeout: 100_000 })
    const chooser = anna.page.waitForEvent('filechooser')
    await anna.answer('再次上传')
    await chooser
    await anna.button('上传截图').waitFor()
  })
})
