import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { PermissionStatus } from '../app/host/permissions'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone
let ben: Phone

inOneWorld(async (started) => {
  world = started
  ;({ anna, ben } = await world.pair())
  world.runCommand('sample', 'butler', '13800000001', 'bear', '20', '20')
})

const meter = ({ page }: Phone, name: string, value: number) =>
  page.getByRole('region', { name, exact: true }).filter({ hasText: `${value}/100` })

test('both see that their bear is hungry; one feeds it, and it is better on both phones', async () => {
  for (const phone of [anna, ben]) {
    await phone.openLocation('/butler/butler_detail_page')
    await meter(phone, '饱腹值', 20).waitFor()
    await phone.sees('肚子咕咕叫')
  }
  await anna.tap('去喂食')
  const task = anna.page.getByRole('listitem').filter({ hasText: '看一个视频' })
  await anna.page.waitForTimeout(350)
  await task.getByRole('button', { name: '去完成' }).click()
  await anna.page.getByRole('main', { name: '激励视频' }).getByText('已获得奖励').waitFor()
  await anna.tap('关闭广告')
  await task.getByRole('button', { name: '领取奖励' }).click()
  await anna.sees('+10')
  await anna.sees('真好吃！')
  for (const phone of [anna, ben]) await meter(phone, '饱腹值', 30).waitFor()
})

test('the bear calls each of the two by the own name, and has the personality that they describe', async () => {
  await anna.tap('小管家设置')
  await anna.page.getByLabel('小管家的昵称').fill('团子')
  await anna.page.getByLabel('小管家对我的称呼').fill('安安')
  await anna.page.getByLabel('小管家对另一半的称呼').fill('  ')
  await anna.tap('保存')
  await anna.sees('请完善小管家的信息噢')
  await anna.page.getByLabel('小管家对另一半的称呼').fill('本本')
  await anna.tap('小管家的人设和性格 暖心管家')
  await anna.button(/去自定义人设/).click()
  await anna.tap('点击输入描述文字')
  await anna.page.getByRole('textbox', { name: '请输入' }).fill('👨‍👩‍👧爱蜂蜜')
  await anna.sees('4/400')
  await anna.tap('确定')
  // It stays when its own tab is tapped.
  await anna.page.getByRole('tab', { name: '自定义' }).click()
  await anna.tap('确认')
  await anna.tap('保存')
  await anna.sees('团子')

  await ben.sees('团子')
  await ben.tap('小管家设置')
  await expect.poll(() => ben.page.getByLabel('小管家对我的称呼').inputValue()).toBe('本本')
  expect(await ben.page.getByLabel('小管家对另一半的称呼').inputValue()).toBe('安安')
  await ben.sees('自定义')
})

test('a picture of the chat with the bear lands in the album, and apps to post it are offered', async () => {
  const takePicture = () =>
    anna.tellApp({ type: 'open', location: '/butler/butler_v2', extra: { isShowScreenshot: true } })
  const allowAlbum = async (status: number) => {
    for (const permission of ['photos', 'storage']) await anna.setHost(`permission.${permission}`, status)
  }
  await allowAlbum(PermissionStatus.denied)
  await takePicture()
  await anna.answer('关闭')
  await anna.sees('保存失败，请先修改权限')
  expect(await anna.button('分享到小红书').isVisible()).toBe(false)

  await allowAlbum(PermissionStatus.granted)
  await takePicture()
  const [download] = await Promise.all([anna.page.waitForEvent('download'), anna.answer('下一步')])
  const picture = readFileSync(await download.path()).toString('base64')
  expect(await shareOfFur(picture)).toBeGreaterThan(0.005)
  await anna.answer('分享到小红书')
  await anna.sees('分享失败,没有找到可供小红书分享的应用~~')
})

/** How much of a picture's head, where the bear stands, is as brown as it. */
const shareOfFur = (picture: string) =>
  anna.page.evaluate(async (picture) => {
    const image = new Image()
    image.src = `data:image/png;base64,${picture}`
    await image.decode()
    const canvas = new OffscreenCanvas(image.width, image.height)
    const context = canvas.getContext('2d')
    context?.drawImage(image, 0, 0)
    const { data = [] } = context?.getImageData(0, 0, image.width, image.height / 10) ?? {}
    const isNear = (at: number, value: number) => Math.abs((data[at] ?? 0) - value) < 8
    let brown = 0
    for (let at = 0; at < data.length; at += 4)
      if (isNear(at, 236) && isNear(at + 1, 184) && isNear(at + 2, 119)) brown += 1
    return (brown * 4) / data.length
  }, picture)
