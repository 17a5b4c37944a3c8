import type { Phone } from './Phone'

/** How long the server takes for the assistant's figures and tasks. */
export function measureAssistant({ page }: Phone, runs: number): Promise<number[]> {
  return page.evaluate(async (runs) => {
    const token = JSON.parse(localStorage.getItem('mxlogin.store/mxMidLoginToken') ?? '""')
    const headers = { Authorization: `Bearer ${token}` }
    const goal = JSON.stringify({ goal_type: 'plan_expense' })
    await fetch('/api/assistant/goal', { method: 'POST', headers, body: goal })
    const times = []
    for (let run = 0; run < runs; run += 1) {
      const start = performance.now()
      await (await fetch('/api/assistant?year=2026&month=5', { headers })).json()
      times.push(performance.now() - start)
    }
    return times
  }, runs)
}
