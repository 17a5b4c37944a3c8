import type { Phone } from './Phone'

const reportCall = /\/api\/(forms|flows\/(trends|interval|type|date|annual))\b/

/** From the tap on "报表" after a start to its figures, and how long the server takes for each kind of report call. */
export async function measureReports(
  phone: Phone,
  runs: number,
): Promise<{ shown: number[]; calls: Map<string, number[]> }> {
  const { page } = phone
  const report = page.getByRole('main', { name: '报表' })
  const shown = []
  const calls = new Map<string, number[]>()
  for (let run = 0; run < runs; run += 1) {
    await phone.open()
    await phone.seesHome()
    const start = performance.now()
    await phone.tap('报表')
    await report.getByText('本月总支出').waitFor()
    shown.push(performance.now() - start)
    for (const location of ['/bill/annual', '/report/calendar']) {
      await phone.openLocation(location)
      // Its calls have their answers by then.
      await page.waitForTimeout(2000)
    }
    const answers = await page.evaluate(() =>
      (performance.getEntriesByType('resource') as PerformanceResourceTiming[]).map((call) => ({
        path: new URL(call.name).pathname,
        time: call.responseEnd - call.requestStart,
      })),
    )
    for (const { path, time } of answers)
      if (reportCall.test(path)) calls.set(path, [...(calls.get(path) ?? []), time])
  }
  await phone.open()
  await phone.seesHome()
  return { shown, calls }
}
