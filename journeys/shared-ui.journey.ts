import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDays, formatDate } from '../shared/dates'
import { inOneWorld } from './inOneWorld'
import { type Phone, savingEveryDay } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone

inOneWorld(
  async (started) => {
    world = started
    anna = await world.phone('anna')
  },
  { isForDevelopers: true },
)

const wheel = (name: string) => anna.page.getByRole('spinbutton', { name, exact: true })
/** By its keys. */
async function turn(name: string, ...keys: string[]) {
  for (const key of keys) await wheel(name).press(key)
}

const sample = (name: string): Locator => anna.page.getByRole('region', { name, exact: true })
/** With an impatient finger: its second tap must not reach what opens. */
const openSample = (name: string) => sample(name).getByRole('button', { name: '打开' }).dblclick()
/** The app doesn't listen to a second tap within half a second. */
const openAgain = async (name: string) => {
  await anna.page.waitForTimeout(550)
  await openSample(name)
}
const answered = (name: string, answer: unknown) =>
  sample(name).getByRole('status').getByText(JSON.stringify(answer), { exact: true }).waitFor()

test('a birthday that its new month does not have becomes the last day, also on the server', async () => {
  await anna.agreeToPrivacy()
  await anna.enterCode(await anna.askForCode('13800000001'))
  await anna.tap('好的')
  await anna.answerMascot(...savingEveryDay)
  await anna.page.getByText('生日').click()
  const years = new Date().getFullYear() - 2023
  await turn('年', ...Array.from({ length: years }, () => 'ArrowUp'))
  await turn('月', 'Home', 'ArrowDown', 'ArrowDown')
  await turn('日', 'End')
  await wheel('月').getByText('2', { exact: true }).click()
  await anna.tap('确定')
  await anna.sees('2023-02-28')
  await anna.finishGuide('安娜')

  const second = await world.phone('second')
  await second.agreeToPrivacy()
  await second.enterCode(await second.askForCode('13800000001'))
  await second.seesHome()
  await expect.poll(() => second.page.evaluate(() => JSON.stringify(localStorage))).toContain('2023-02-28')
  await anna.answer('确认')
  await anna.button('获取验证码').waitFor()
})

test('without motion a page that is hidden is gone at once, down to its innermost parts', async () => {
  await anna.openLocation('/debug/ui?group=wheels')
  await sample('showUserBirthdayDialog').waitFor()
  const seen = await sample('showUserBirthdayDialog').evaluate((region) => {
    const page = region.closest('main')
    const [name] = region.querySelectorAll('h3, h2, p')
    if (!page || !name) return 'nothing to look at'
    page.style.visibility = 'hidden'
    const { visibility } = getComputedStyle(name)
    page.style.visibility = ''
    return visibility
  })
  expect(seen).toBe('hidden')
})

test('a day that is over is answered as tomorrow; cross and mask change nothing', async () => {
  await anna.openLocation('/debug/ui?group=wheels')
  await openSample('showUserBirthdayDialog')
  await anna.tap('确定')
  await answered('showUserBirthdayDialog', addDays(formatDate(new Date()), 1))
  await openAgain('showUserBirthdayDialog')
  await anna.tap('取消')
  await answered('showUserBirthdayDialog', '')
  await openAgain('showUserBirthdayDialog')
  // Its first moment belongs to the second tap.
  await anna.button('确定').click({ trial: true })
  await anna.page.mouse.click(180, 100)
  await sample('showUserBirthdayDialog').getByText('没有结果').waitFor()
})

test('the day of an old bill stays while its time is looked at', async () => {
  await anna.openLocation('/debug/ui?group=wheels')
  await openSample('showSecondsDateTimePicker 2019')
  await anna.tap('确定')
  await answered('showSecondsDateTimePicker 2019', '2019-05-03 09:05')
})

test('queued dialogs take turns by priority; one tag shows once, a failure stops nobody', async () => {
  await anna.openLocation('/debug/ui?group=dialogs')
  await openSample('showQueuedDialog')
  for (const title of ['第一个', '高', '普通', '同名', '低']) {
    const dialog = anna.page.getByRole('dialog').filter({ hasText: title })
    await dialog.waitFor()
    expect(await anna.page.getByRole('dialog').count()).toBe(1)
    await anna.page.waitForTimeout(300)
    await dialog.getByRole('button', { name: '确认' }).click()
    await dialog.waitFor({ state: 'detached' })
  }
  await answered('showQueuedDialog', [true, true, true, true, true, null, 'Error: 打不开'])
})

test('the keypad gives the value of an unfinished amount, and forgets it when delete is held', async () => {
  await anna.openLocation('/debug/ui?group=sheets')
  // Also while the keypad lies above it, where roles aren't found.
  const amount = anna.page.getByLabel('showNumberKeyboardDialog').getByLabel('金额', { exact: true })
  await openSample('showNumberKeyboardDialog')
  for (const key of ['1', '2', '.']) await anna.button(key).click()
  await anna.button('确认').click()
  await sample('showNumberKeyboardDialog').getByText('没有结果').waitFor()
  expect(await amount.inputValue()).toBe('12')
  await openAgain('showNumberKeyboardDialog')
  await anna.button('删除').click({ trial: true })
  await anna.button('删除').hover()
  await anna.page.mouse.down()
  await expect.poll(() => amount.inputValue()).toBe('')
  await anna.page.mouse.up()
  await anna.page.mouse.click(180, 60)
})

test('the text strip keeps to its length, asks for a text, and goes with the keyboard', async () => {
  await openSample('showKeyboardInputSheet')
  const field = anna.page.getByRole('textbox', { name: '说点什么吧' })
  await anna.page.getByRole('dialog').getByRole('button', { name: '评论' }).click()
  await anna.sees('请输入内容')
  await field.pressSequentially('字'.repeat(31))
  expect(await field.inputValue()).toBe('字'.repeat(30))
  const top = async () => (await field.boundingBox())?.y
  const below = (await top()) ?? 0
  await anna.switchHost('An on-screen keyboard of 300 points', true)
  await expect.poll(top).toBeLessThan(below)
  await anna.switchHost('An on-screen keyboard of 300 points', false)
  await field.waitFor({ state: 'detached' })
  await sample('showKeyboardInputSheet').getByText('没有结果').waitFor()
})

test('an action that opens a dialog finds its sheet closed', async () => {
  await openSample('showActionSheet')
  await anna.tap('删除')
  await anna.sees('确定要删除吗？')
  await anna.button('取消').nth(0).waitFor()
  await anna.page.getByText('编辑').waitFor({ state: 'detached' })
  await anna.page.waitForTimeout(300)
  await anna.tap('确认')
  await answered('showActionSheet', true)
})
