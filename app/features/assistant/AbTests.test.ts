import { afterEach, expect, test, vi } from 'vitest'
import type { HttpRequest } from '../../net/HttpClient'
import { answerCalls } from '../../net/testing'
import { userStore } from '../account/UserStore'
import { abTests } from './AbTests'

afterEach(() => vi.useRealTimers())

test.each([
  ['2026-12-29 10:00:01', true],
  ['2026-12-29 10:00:00', false],
  ['', false],
])('who registered at "%s" is newly registered: %s', (registered_at, isNew) => {
  vi.useFakeTimers({ now: new Date(2026, 11, 30, 10) })
  userStore().saveUserInfoJson({ id: 11, registered_at })
  expect(abTests().isNewlyRegistered()).toBe(isNew)
})

const renwu = (experiment_name: string, variant_key: string) => ({ experiment_name, variant_key })

test.each([
  ['2026-12-29 10:00:01', 'C', [renwu('fenmo_renwu1_new', 'renwu_kapian')]],
  ['2026-12-27 10:00:00', 'C', []],
  ['2026-12-23 09:59:59', 'C', [renwu('fenmo_renwu1_old', 'renwu_kapian_regular')]],
  ['2026-12-23 09:59:59', 'c', [renwu('fenmo_renwu1_old', 'renwu_kapian_regular')]],
])(
  'who registered at %s is asked about once a day, and sees the other look with "%s"',
  async (at, value, asked) => {
    vi.useFakeTimers({ now: new Date(2026, 11, 30, 10) })
    userStore().saveUserInfoJson({ id: 11, registered_at: at })
    const answer = ({ body }: HttpRequest) => ({
      result: { [(body as { variant_key: string }).variant_key]: value },
    })
    const calls = answerCalls({ 'POST /api/experiments/activate': answer })
    const isOther = asked.length > 0 && value === 'C'
    for (const _ of [1, 2]) expect(await abTests().isInTaskCardExperiment()).toBe(isOther)
    expect(calls.map(({ body }) => body)).toMatchObject(asked)
  },
)
