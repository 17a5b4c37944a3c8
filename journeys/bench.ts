import { spawnSync } from 'node:child_process'
import { fileURLToPath } from 'node:url'
import { gzipSync } from 'node:zlib'
import { measureAssetMonth } from './benchAssets'
import { measureAssistant } from './benchAssistant'
import { measureBillFile } from './benchBillFiles'
import { measureBudgetPage } from './benchBudget'
import { measureFigure, measureHatching } from './benchButler'
import { measureCashPool } from './benchCashPool'
import { measureChallenge } from './benchChallenge'
import { measureLongChat, measureSpokenBill } from './benchChat'
import { measureDeletion } from './benchDeletion'
import { measureEvents } from './benchEvents'
import { measureReport } from './benchFeedback'
import { guideWaits, measureGuide } from './benchGuide'
import { measureCardMoves, measureStart } from './benchHome'
import { measureJournalMonth } from './benchJournal'
import { measureMessageCentre, measurePush } from './benchNotices'
import { measurePlans } from './benchPlans'
import { measureReports } from './benchReports'
import { measureScreenshot } from './benchScreenshot'
import { measureSearch } from './benchSearch'
import { measureWidget } from './benchWidgets'
import { measurePond } from './benchWishes'
import { copyFirstBill } from './copyBills'
import type { Phone } from './Phone'
import { phonePhoto } from './photo'
import { World } from './world'

const root = fileURLToPath(new URL('..', import.meta.url))
const runs = 5
const processorSlowness = 4
const billsInMonth = 1000
const largestPicture = 50 * 1024 * 1024

const median = (values: number[]) =>
  values.toSorted((one, other) => one - other)[Math.floor(values.length / 2)] ?? 0

async function slowDown(phone: Phone): Promise<void> {
  const session = await phone.page.context().newCDPSession(phone.page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: processorSlowness })
}

/** What the first page sends until it rests, as a server that compresses well would send it. */
async function measureFirstLoad(world: World): Promise<string> {
  const phone = await world.phone('fresh')
  const sizes = { all: 0, scripts: 0 }
  phone.page.on('response', async (response) => {
    const size = gzipSync(await response.body().catch(() => Buffer.alloc(0))).length
    sizes.all += size
    if (response.url().endsWith('.js')) sizes.scripts += size
  })
  await phone.page.reload({ waitUntil: 'networkidle' })
  return `${Math.round(sizes.all / 1000)} kB, ${Math.round(sizes.scripts / 1000)} kB of it scripts`
}

/** From the tap on "保存" to the bill in the partner's list. Both wait 500 ms before they load a month. */
async function measureSharedBill(anna: Phone, ben: Phone): Promise<number> {
  const times = []
  for (let run = 1; run <= runs; run += 1) {
    await anna.startBill()
    await anna.fillBill({ category: '餐饮', amount: `${run}.11` })
    const start = performance.now()
    await anna.button('保存').click()
    await ben.bill(`-¥${run}.11`).first().waitFor()
    times.push(performance.now() - start)
    await anna.seesHome()
  }
  return median(times)
}

async function fillMonth(world: World): Promise<void> {
  const days = Array.from({ length: billsInMonth }, (_, index) => ({
    day: `2026-05-${String((index % 30) + 1).padStart(2, '0')}`,
  }))
  await copyFirstBill(world.folder, days)
}

/** From the tap that confirms the month to its first day on the screen. */
async function measureFullMonth(phone: Phone): Promise<number> {
  const times = []
  for (let run = 0; run < runs; run += 1) {
    await phone.page.getByRole('button', { name: /年\d\d月/ }).click()
    const [year, month] = [
      phone.page.getByRole('spinbutton', { name: '年' }),
      phone.page.getByRole('spinbutton', { name: '月' }),
    ]
    const wanted = run % 2 ? '12' : '5'
    await year.focus()
    while ((await year.getAttribute('aria-valuetext')) !== '2026') await year.press('ArrowUp')
    await month.focus()
    while ((await month.getAttribute('aria-valuetext')) !== wanted)
      await month.press(run % 2 ? 'ArrowDown' : 'ArrowUp')
    const start = performance.now()
    await phone.tap('确定')
    await phone.page.getByRole('heading', { name: new RegExp(`^${wanted}\\.30`) }).waitFor()
    if (run % 2 === 0) times.push(performance.now() - start)
  }
  return median(times)
}

/** From the tap to the page's heading; the first run also loads the code that shows web pages. */
async function measureWebPage(phone: Phone): Promise<number[]> {
  const times = []
  await phone.openLocation('/debug/ui?group=web')
  const opener = phone.page.getByRole('region', { name: 'toWebRoute' }).getByRole('button', { name: '打开' })
  for (let run = 0; run < runs; run += 1) {
    await opener.waitFor()
    // A button takes no second tap within half a second.
    await phone.page.waitForTimeout(600)
    const start = performance.now()
    await opener.click()
    await phone.page.frameLocator('iframe[title="网页"]').getByRole('heading').first().waitFor()
    times.push(performance.now() - start)
    await phone.page.getByRole('button', { name: '返回' }).last().click()
    await phone.page.locator('iframe[title="网页"]').waitFor({ state: 'detached' })
  }
  return times
}

/** From the chosen file to its address. */
async function measureUpload(phone: Phone): Promise<number> {
  const times = []
  for (let run = 0; run < runs; run += 1) {
    const start = performance.now()
    await phone.upload('photo.png', largestPicture)
    times.push(performance.now() - start)
  }
  return median(times)
}

/** From the tap on "完成" to the cut picture, for a photo of 12 megapixels. */
async function measureCrop(phone: Phone): Promise<number> {
  const { page } = phone
  const sample = (name: string) => page.getByRole('region', { name }).getByRole('button', { name: '打开' })
  await phone.openLocation('/debug/ui?group=photos')
  await sample('pickAlbumImages').click()
  await phone.chooseFiles(() => phone.answer('下一步'), await phonePhoto(page))
  const cropPage = page.getByRole('main', { name: '裁剪图片' })
  const times = []
  for (let run = 0; run < runs; run += 1) {
    await sample('openImageCropPage').click()
    await cropPage.waitFor()
    await cropPage.getByRole('progressbar').waitFor({ state: 'detached' })
    const start = performance.now()
    await phone.button('完成').click()
    await cropPage.waitFor({ state: 'detached' })
    times.push(performance.now() - start)
    await page.waitForTimeout(550)
  }
  return median(times)
}

spawnSync(`${root}/node_modules/.bin/vite`, ['build', '--logLevel', 'warn'], { cwd: root, stdio: 'inherit' })
const world = await World.start({ isForDevelopers: true })
try {
  const firstLoad = await measureFirstLoad(world)
  const firstBill = await measureGuide(world, slowDown)
  const { anna, ben } = await world.pair()
  for (const phone of [anna, ben]) await slowDown(phone)
  const sharedBill = await measureSharedBill(anna, ben)
  const push = median(await measurePush(anna, ben, runs))
  const start = await measureStart(anna, runs)
  const lostFrames = median(await measureCardMoves(anna, runs))
  await world.killServer()
  const startAlone = await measureStart(anna, runs)
  await world.startServer()
  const messageCentre = median(await measureMessageCentre(world, anna, runs))
  await fillMonth(world)
  const fullMonth = await measureFullMonth(anna)
  const [firstWebPage = 0, ...webPages] = await measureWebPage(anna)
  const search = await measureSearch(world, anna)
  const budgetPage = median(await measureBudgetPage(anna, runs))
  const reports = await measureReports(anna, runs)
  const reportCalls = [...reports.calls].map(([path, times]) => `${path} ${Math.round(median(times))} ms`)
  const assistant = median(await measureAssistant(anna, runs))
  const assetMonth = median(await measureAssetMonth(world, anna, runs))
  const deletion = await measureDeletion(world, anna)
  const upload = await measureUpload(anna)
  const crop = await measureCrop(anna)
  const plans = await measurePlans(world, anna, runs)
  const pond = await measurePond(world, anna)
  const journalMonth = median(await measureJournalMonth(world, anna, runs))
  const widget = await measureWidget(world, anna, runs)
  const pool = await measureCashPool(runs)
  const challenge = median(await measureChallenge(world, anna, runs))
  const hatching = median(await measureHatching(world, anna, ben, runs))
  const figure = await measureFigure(anna)
  const spokenBill = median(await measureSpokenBill(world, anna, ben, runs))
  const longChat = await measureLongChat(world, anna, runs)
  const billFile = await measureBillFile(anna)
  const report = await measureReport(ben, world.folder)
  const screenshot = await measureScreenshot()
  const starts = (moment: 'bills' | 'all') =>
    `${Math.round(median(start[moment]))} ms, without the server ${Math.round(median(startAlone[moment]))} ms`
  console.log(`
Medians of ${runs} runs, processor ${processorSlowness} times slower:

first page load, compressed                       ${firstLoad}
sign-in to a newcomer's first bill                ${Math.round(firstBill)} ms (${guideWaits} of them are the waits of the guide)
"保存" to the bill in the partner's list            ${Math.round(sharedBill)} ms (500 of them are the wait before a month loads)
"保存" to the push on the partner's phone           ${Math.round(push)} ms
bell to the first of 600 notices                  ${Math.round(messageCentre)} ms
start to the month's bills                        ${starts('bills')} (2000 of them show the start picture)
start to the complete home page                   ${starts('all')} (the same 2000)
a month card moves                                ${lostFrames} of 24 frames lost
opening a month of ${billsInMonth} bills                   ${Math.round(fullMonth)} ms (the same 500)
tap to a loaded web page                          ${Math.round(median(webPages))} ms, the first time ${Math.round(firstWebPage)} ms
a search in 50,000 bills, 3,000 found             ${Math.round(search.answer)} ms until the answer, ${Math.round(search.shown)} ms until it shows, ${Math.round(search.frame)} ms a frame while it scrolls
tap to a month's budgets, in 50,000 bills         ${Math.round(budgetPage)} ms
tap on "报表" to its figures, in 50,000 bills       ${Math.round(median(reports.shown))} ms
the server's part of it and of its pages          ${reportCalls.join(', ')}
the assistant's figures, in 50,000 bills          ${Math.round(assistant)} ms of the server
tap to an account's month, in 50,000 bills        ${Math.round(assetMonth)} ms
tap to a savings plan                             ${Math.round(median(plans.year))} ms with 365 periods, ${Math.round(median(plans.fiftyYears))} ms with 18,000
60 coins roll on its page                         ${Math.round(plans.frame)} ms a frame
tap to the habit challenge on its 200th day        ${Math.round(challenge)} ms
tap to a month of 62 wallets                      ${Math.round(journalMonth)} ms
a widget's tap to the editor                      ${Math.round(median(widget.background))} ms, ${Math.round(median(widget.closed))} ms with the app closed
a knock to the bear on the partner's phone         ${Math.round(hatching)} ms (5000 of them are the cracking)
the bear breathes                                 ${Math.round(figure)} ms a frame
"发送" to the bill's card on the partner's phone     ${Math.round(spokenBill)} ms (1000 of them the butler thinks)
opening a chat of 10,000 messages                 ${Math.round(median(longChat.times))} ms, on a phone that has nothing of it yet ${Math.round(longChat.first)} ms
a pond of 200 wishes opens                        ${Math.round(pond)} ms a frame
deleting a category, 10,000 bills move            ${Math.round(deletion)} ms in a book of 60,000
a file of 10,000 bills                            ${Math.round(billFile.read)} ms until they show, ${Math.round(billFile.saved)} ms until they are saved
a report to the makers with nine photos of 5 MB   ${Math.round(report)} ms
reading a screenshot                              ${Math.round(screenshot.next)} ms, the first time ${Math.round(screenshot.first)} ms, ${Math.round(screenshot.megabytes)} MB (at full speed)
the welfare centre, 50,000 share its cash pool    ${Math.round(median(pool.centre))} ms of the server, and ${Math.round(pool.division)} ms to divide it
1,000 events against 500 rules                    ${Math.round(await measureEvents())} ms (in Node, at full speed)
uploading a picture of 50 MB                      ${Math.round(upload)} ms
cutting a photo of 12 megapixels                  ${Math.round(crop)} ms
`)
} finally {
  await world.end()
}
