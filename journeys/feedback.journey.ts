import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import { phoneVideo } from './photo'
import type { World } from './world'

let world: World
let anna: Phone
let media: { name: string; mimeType: string; buffer: Buffer }[]

inOneWorld(async (started) => {
  world = started
  ;({ anna } = await world.pair())
  const photo = { name: 'screen.png', mimeType: 'image/png', buffer: await anna.page.screenshot() }
  media = [photo, photo, await phoneVideo(anna.page)]
})

const openForm = async (phone = anna) => {
  await phone.openLocation('/sop_home')
  await phone.tap('Bug与建议')
  await phone.button('提交').waitFor()
}
const description = (phone = anna) => phone.page.getByLabel('请输入详细描述')
const thumbs = (phone = anna) => phone.page.getByRole('button', { name: /^(图片|视频) \d$/ })
const dot = (phone = anna) => phone.page.getByRole('img', { name: '有新回复' }).filter({ visible: true })

const webPage = () => anna.page.locator('[aria-hidden="false"] iframe[title="网页"]').contentFrame()

/** The first time the phone asks for the album. */
async function addMedia(isFirst = false): Promise<void> {
  const add = async () => {
    await anna.tap('添加图片或视频')
    if (isFirst) await anna.answer('下一步')
  }
  await anna.chooseFiles(add, media)
  await soon(async () => expect(await thumbs().count()).toBe(3))
}

async function fillForm(text: string): Promise<void> {
  await anna.page.getByRole('button', { name: /^\*Bug发生时间/ }).click()
  await anna.answer('完成')
  await anna.page.getByRole('button', { name: /^\*Bug类型/ }).click()
  await anna.answer('账单')
  await anna.tap('完成')
  await description().fill(text)
}

test('who is stuck finds the answer', async () => {
  await anna.tap('我的')
  await anna.tap('意见反馈')
  await anna.page.getByRole('tab', { name: '账单和攒钱' }).click()
  await anna.tap('小金库的钱在哪里？')
  await anna.setHost('alipayInstalled', false)
  await webPage().getByText('打开支付宝').click()
  await anna.sees('未找到应用')
  await anna.tap('返回')
  await anna.page.getByRole('tab', { name: '手机和账号' }).click()
  await anna.tap('我有想法，想和你们聊聊')
  await webPage().getByText('你好，安娜').waitFor()
  await anna.tap('返回')
  await anna.tap('在哪里改昵称、头像和其他设置？')
  await anna.button('账号管理').waitFor()
})

test('a report says what it lacks, and arrives once with its files and the log of the phone', async () => {
  await openForm()
  await anna.tap('提交')
  for (const hint of ['请选择时间', '请选择类型', '请输入描述']) await anna.sees(hint)
  await fillForm('昨天的午饭不见了')
  await addMedia(true)
  await world.killServer()
  await anna.tap('提交')
  await soon(async () => expect(await anna.page.getByRole('progressbar').count()).toBe(0), 60_000)
  expect([await description().inputValue(), await thumbs().count()]).toEqual(['昨天的午饭不见了', 3])
  await world.startServer()
  // A button takes no second tap within half a second.
  await anna.page.waitForTimeout(500)
  await anna.button('提交').dblclick()
  await anna.sees('提交成功')
  await anna.tap('完成')
  await anna.sees('猜你想问')

  expect(world.runCommand('feedback').match(/昨天的午饭不见了/g)).toHaveLength(1)
  await soon(async () => {
    const report = world.runCommand('feedback', '1')
    expect(report.match(/^(image|video) {2}http/gm)).toEqual(['image  http', 'image  http', 'video  http'])
    expect(report).toContain('logs/user-')
  })
})

test('an answer of the makers brings a red dot until it is read', async () => {
  const picture = join(world.folder, 'answer.png')
  writeFileSync(picture, media[0]?.buffer ?? '')
  world.runCommand('feedback', '1', '--reply', '已经找回来了', '--picture', picture, '--done')
  await anna.open()
  await anna.seesHome()
  await anna.openLocation('/sop_home')
  await dot().click()
  await anna.sees('Bug解决进度：已完成')
  await anna.sees('已经找回来了')
  await soon(async () => {
    const widths = thumbs().locator('img:first-child')
    expect(
      await widths.evaluateAll((all: HTMLImageElement[]) => all.map((one) => one.naturalWidth > 0)),
    ).toEqual(Array(4).fill(true))
  })
  await anna.button('视频 3').click()
  await anna.page.getByRole('dialog').locator('video').waitFor()
  await anna.tellApp({ type: 'systemBack' })
  await anna.page.getByRole('dialog').waitFor({ state: 'detached' })
  await anna.tap('返回')
  await anna.sees('猜你想问')
  expect(await dot().count()).toBe(0)
})

test('what was begun waits as a draft, for this person alone', async () => {
  await openForm()
  await description().fill('还没写完')
  await addMedia()
  await anna.tap('返回')
  await anna.answer('是')
  await anna.sees('猜你想问')
  await anna.open()
  await anna.seesHome()
  await openForm()
  expect(await description().inputValue()).toBe('还没写完')
  await soon(async () => expect(await thumbs().count()).toBe(3))
  await anna.tap('返回')
  await anna.answer('是')
  // The files of a draft take a moment.
  await anna.sees('猜你想问')

  await anna.tellApp({ type: 'systemBack' })
  await anna.signOut()
  await anna.enterCode(await anna.askForCode('13800000003'))
  await anna.startBook('小克')
  await openForm()
  expect([await description().inputValue(), await thumbs().count()]).toEqual(['', 0])
})
