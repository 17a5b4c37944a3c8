import { z } from 'zod'
import type { Api } from '../../core/Api'
import { Refusal } from '../../core/Refusal'
import { variantOf } from './store'

const rulesQuery = z.object({ timestamp: z.coerce.number().catch(0) })

const activation = z.object({
  experiment_name: z.string('请选择实验').min(1, '请选择实验'),
  decision_id: z.string('用户不正确'),
})

/** What the settings file says, as each app asks for it. */
export function parameterRoutes(api: Api): void {
  const { settingsFile, site } = api.services

  api.open('GET', '/config/get', {}, async () => ({
    contact_us: `${site.url}/tumo_app/index.html?mxredirect=/contact`,
    ...settingsFile.read().onlineParameters,
  }))

  api.open('GET', '/api/frequency_rules/:biz', { query: rulesQuery }, async ({ query }) => {
    const { frequencyRules, changedAt } = settingsFile.read()
    return changedAt > query.timestamp ? { ...frequencyRules, timestamp: changedAt } : null
  })

  api.on('POST', '/api/experiments/activate', { body: activation }, async ({ caller, body }) => {
    if (body.decision_id !== String(caller.id)) throw new Refusal('不能为其他用户参与实验', 403)
    const variants = settingsFile.read().experiments[body.experiment_name] ?? {}
    if (Object.keys(variants).length === 0) return { result: {} }
    const weights = Object.fromEntries(Object.entries(variants).map(([name, { weight }]) => [name, weight]))
    const variant = await api.change((change) => variantOf(change, body.experiment_name, caller.id, weights))
    return { result: variants[variant]?.result }
  })
}
