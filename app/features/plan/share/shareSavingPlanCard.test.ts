import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { host } from '../../../host/bridge'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { dismissOverlay, isOverlayShowing } from '../../../ui/overlay'
import { SavingsPlanForm } from '../SavingsPlanForm'
import { shareSavingPlanCard } from './shareSavingPlanCard'

let calls: HttpRequest[]
let isNotified: boolean
const pushes: unknown[] = []

beforeEach(() => {
  vi.useFakeTimers()
  isNotified = true
  host.provide('capture', { png: () => new Blob(['picture']) })
  host.provide('push/channel', { 'push:switch_state': () => isNotified })
  calls = answerCalls({
    'GET /api/settings/notify': { enable: true },
    'POST /api/plan/push/invite': () => pushes.shift(),
  })
})
afterEach(() => vi.useRealTimers())

/** Gives whether it asked for notifications. */
async function share(planId: number | null, sendInvitePush = true): Promise<boolean> {
  const form = { ...SavingsPlanForm.fromJson({ title: '看海' }), plan_id: planId }
  void shareSavingPlanCard({} as HTMLElement, form, { sendInvitePush })
  await vi.advanceTimersByTimeAsync(0)
  dismissOverlay('SavePlanShareDialog')
  await vi.advanceTimersByTimeAsync(0)
  const hasAsked = isOverlayShowing('NotificationDialog')
  dismissOverlay('NotificationDialog', false)
  await vi.advanceTimersByTimeAsync(300)
  return hasAsked
}

test('an invitation reaches the partner once a day for each plan; one that failed is none', async () => {
  pushes.push({ code: -1, data: null, msg: '' }, {}, {}, {})
  const sent = () => calls.filter(({ method }) => method === 'POST').map(({ body }) => body)
  await share(5, false)
  expect(sent()).toEqual([])
  for (const plan of [5, 5, 5, 6]) await share(plan)
  expect(sent()).toEqual([5, 5, 6].map((plan_id) => ({ name: '看海', plan_id })))
  await vi.advanceTimersByTimeAsync(24 * 60 * 60_000)
  await share(5)
  expect(sent().length).toBe(4)
})

test('whoever would miss the answer is asked for notifications once a plan', async () => {
  expect(await share(5, false)).toBe(false)
  isNotified = false
  const asked = []
  for (const plan of [null, 5, 5, 6]) asked.push(await share(plan, false))
  expect(asked).toEqual([false, true, false, true])
})
