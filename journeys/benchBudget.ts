import type { Phone } from './Phone'

/** From the tap to the loaded budgets of this month, which has none yet. */
export async function measureBudgetPage(phone: Phone, runs: number): Promise<number[]> {
  const budgetPage = phone.page.getByRole('main', { name: '预算管理' })
  const times = []
  for (let run = 0; run < runs; run += 1) {
    const start = performance.now()
    await phone.openLocation('/bill/month_budget')
    await budgetPage.getByText('的月度预算>').waitFor()
    times.push(performance.now() - start)
    await budgetPage.getByRole('button', { name: '返回' }).click()
    await budgetPage.waitFor({ state: 'detached' })
  }
  return times
}
