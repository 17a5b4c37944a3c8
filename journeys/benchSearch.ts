import { addDays } from '../shared/dates'
import { copyFirstBill } from './copyBills'
import type { Phone } from './Phone'
import type { World } from './world'

const billsInBook = 50_000
const billsFound = 3000
const frames = 120

/** ms until the server has answered, until the first day shows, and for a frame while the result scrolls. */
export async function measureSearch(
  world: World,
  phone: Phone,
): Promise<{ answer: number; shown: number; frame: number }> {
  const bills = Array.from({ length: billsInBook }, (_, index) => ({
    day: addDays('2026-01-01', -Math.floor(index / 20)),
    remark: index < billsFound ? '房租' : '早饭',
  }))
  await copyFirstBill(world.folder, bills)
  await phone.openLocation('/bill/search')
  const { page } = phone
  await phone.tap('本月')
  await phone.answer('全部')
  await phone.answer('确定')
  await page.getByLabel('关键字').fill('房租')
  const start = performance.now()
  await phone.tap('搜索')
  await page.getByRole('heading', { name: /^1\.1 / }).waitFor()
  const shown = performance.now() - start
  const answer = await page.evaluate(() => {
    const calls = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
    const search = calls.findLast(({ name }) => name.includes('/api/flows/search'))
    return search ? search.responseEnd - search.requestStart : 0
  })
  return { answer, shown, frame: await measureScrolling(phone) }
}

/** Half a screen a frame, as a finger that throws the list. */
async function measureScrolling({ page }: Phone): Promise<number> {
  const list = page.getByRole('main', { name: '搜索账单' }).locator('article').first()
  return list.evaluate(async (row, frames) => {
    let scroller = row.parentElement
    while (scroller && getComputedStyle(scroller).overflowY !== 'auto') scroller = scroller.parentElement
    const start = performance.now()
    for (let frame = 0; frame < frames; frame += 1) {
      scroller?.scrollBy(0, 300)
      await new Promise(requestAnimationFrame)
    }
    return (performance.now() - start) / frames
  }, frames)
}
