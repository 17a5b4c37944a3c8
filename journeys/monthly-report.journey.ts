import { readFileSync, writeFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { formatDate, padTwoDigits } from '../shared/dates'
import { bookMonthBefore, bookMonthOfDay } from '../shared/months'
import { copyFirstBill } from './copyBills'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

const thisMonth = bookMonthOfDay(formatDate(new Date()), 1)
/** The sample has only nine bills in it. */
let quiet = thisMonth
for (let count = 0; count < 5; count += 1) quiet = bookMonthBefore(quiet)

let world: World
let anna: Phone

inOneWorld(
  async (started) => {
    world = started
    world.runCommand('sample')
    writeFileSync(`${world.folder}/settings.json`, JSON.stringify({ monthlyReport: { seconds: 4 } }))
    anna = await world.phone('anna')
    await anna.agreeToPrivacy()
    await anna.enterCode(await anna.askForCode('13800000001'))
    await anna.cardGuide.click()
  },
  { isForDevelopers: true },
)

const card = () => anna.page.getByRole('article').filter({ hasText: `${quiet.year}.${quiet.month}` })

/** A quick hand pulls before the list has rolled back to its top, and has to pull again. */
async function pullDown(): Promise<void> {
  const { mouse } = anna.page
  const release = anna.page.getByText('松开刷新')
  const pull = async () => {
    await mouse.move(200, 300)
    await mouse.wheel(0, -5000)
    await anna.page.getByRole('main', { name: 'AI月报' }).last().locator('header h2').first().hover()
    await mouse.down()
    await mouse.move(200, 500, { steps: 8 })
    const isPulled = await release.isVisible()
    await mouse.up()
    return isPulled
  }
  await expect.poll(pull, { interval: 200 }).toBe(true)
  await release.waitFor({ state: 'detached' })
}

/** What is still coming in takes no tap. */
async function tapUntilSeen(name: string, wanted: string): Promise<void> {
  const isSeen = () => anna.button(wanted).last().isVisible()
  const tap = async () => {
    const button = anna.button(name).last()
    if (!(await isSeen())) await button.click({ timeout: 2000 }).catch(() => {})
    return isSeen()
  }
  await expect.poll(tap, { interval: 600 }).toBe(true)
}

/** From now on what web pages say comes late: the words aren't drawn yet when somebody already saves them. */
function delayWebPages() {
  return anna.page.evaluate(() => {
    const delay = (event: MessageEvent) => {
      if (!event.isTrusted) return
      event.stopImmediatePropagation()
      const { data, source } = event
      setTimeout(() => dispatchEvent(new MessageEvent('message', { data, source })), 2000)
    }
    addEventListener('message', delay, true)
  })
}

/** How wide a picture is, how much blue is in its ground above and below, and the most of it across the words. */
function lookAt(picture: string) {
  return anna.page.evaluate(async (picture) => {
    const image = new Image()
    image.src = `data:image/jpeg;base64,${picture}`
    await image.decode()
    const context = new OffscreenCanvas(image.width, image.height).getContext('2d')
    context?.drawImage(image, 0, 0)
    const blueAt = (y: number) => context?.getImageData(image.width / 2, y, 1, 1).data[2] ?? 0
    const across = context?.getImageData(0, image.height - 600, image.width, 1).data ?? []
    const words = Math.max(...across.filter((_, index) => index % 4 === 2))
    return { width: image.width, above: blueAt(9), below: blueAt(image.height - 9), words }
  }, picture)
}

test('a month with nine bills has no report; with the tenth it is made, read and saved as a poster', async () => {
  await anna.openLocation('/debug')
  await anna.tap('AI月报')
  await anna.tap('历史记录')
  if (quiet.year !== thisMonth.year) {
    await anna.tap(`${quiet.year + 1}年`)
    await anna.page.getByRole('spinbutton', { name: '年' }).press('ArrowUp')
    await anna.tap('确定')
  }
  await card().getByRole('button', { name: '生成报告' }).click()
  await anna.sees('本月账单不足10条')
  await anna.answer('取消')

  const day = `${quiet.year}-${padTwoDigits(quiet.month)}-15`
  await copyFirstBill(world.folder, [{ day, flow_time: `${day} 12:00` }])
  await pullDown()
  await card().getByText('再记').waitFor({ state: 'detached' })
  await card().getByRole('button', { name: '生成报告' }).click()
  await card().getByText('生成中…').waitFor()
  await expect
    .poll(
      async () => {
        await pullDown()
        return card().getByText('查看 >').count()
      },
      { interval: 500 },
    )
    .toBe(1)

  await card().getByText('查看 >').click()
  await anna.page.getByText('10条流水').waitFor()
  const share = `分享我的${quiet.month}月报告`
  await tapUntilSeen('AI深度分析账单', '点击底部继续分析')
  const figure = await anna.page.getByRole('img', { name: /^\d+\.\d\d$/ }).boundingBox()
  const percent = await anna.page.getByText('%', { exact: true }).boundingBox()
  expect(figure?.y).toBe(percent?.y)
  await tapUntilSeen('点击底部继续分析', share)
  await delayWebPages()
  await tapUntilSeen(share, '下载图片')
  await anna.tap('下载图片')
  const [download] = await Promise.all([anna.page.waitForEvent('download'), anna.answer('下一步')])
  const picture = readFileSync(await download.path()).toString('base64')
  const { width, above, below, words } = await lookAt(picture)
  expect(width).toBe(359 * 3)
  // From pale yellow to yellow.
  expect(above).toBeGreaterThan(below + 40)
  // They lie on white.
  expect(words).toBe(255)
  await anna.tap('取消')
})

test('a word that is a script is drawn like any other', async () => {
  const word = '</script><script>alert(1)</script>'
  let hasRun = false
  anna.page.on('dialog', async (dialog) => {
    hasRun = true
    await dialog.dismiss()
  })
  await anna.openLocation('/debug/ui?group=web')
  const sample = anna.page.getByRole('region', { name: 'WordCloudView' })
  await sample.getByLabel('词').fill(`早饭 ${word}`)
  await sample.getByLabel('画完换成图片').check()
  await sample
    .getByRole('img', { name: `早饭、${word}` })
    .locator('img')
    .waitFor()
  expect(hasRun).toBe(false)
})

test('after a reload the reports are withdrawn again', async () => {
  await anna.open()
  await anna.seesHome()
  await anna.openLocation('/report/analysis_year')
  await anna.sees('AI报告分析入口已下线')
  await anna.page.getByRole('main', { name: '报表' }).waitFor()
})
