import { z } from 'zod'
import type { Api } from '../../core/Api'
import { Refusal } from '../../core/Refusal'
import { isNewer } from '../../core/settingsFile/upgradeOffer'
import { stateDescription } from '../butler/stateDescription'
import { challengeRules } from '../challenge/rules'
import { cashPoolWords } from '../welfare/pool/rules'
import { rewardTexts } from '../welfare/texts'
import { variantOf } from './store'

const rulesQuery = z.object({ timestamp: z.coerce.number().catch(0) })

/** The app tells more than this, or nothing. */
const phone = z.object({ appv: z.string().catch('') }).default({ appv: '' })

const activation = z.object({
  experiment_name: z.string('请选择实验').min(1, '请选择实验'),
  decision_id: z.string('用户不正确'),
})

/** What the settings file says, as each app asks for it. */
export function parameterRoutes(api: Api): void {
  const { settingsFile, site } = api.services

  api.open('GET', '/config/get', {}, async ({ origin }) => {
    const { butler, cashPool, onlineParameters } = settingsFile.read()
    return {
      contact_us: `${site.url}/tumo_app/index.html?mxredirect=/contact`,
      vault_agreement: `${site.url}/tumo_app/index.html?mxredirect=/vault_agreement`,
      export_bill_tutorial: `${site.url}/tumo_app/index.html?mxredirect=/export_bills`,
      online_earning_config: cashPoolWords(cashPool),
      alipay_pocket_app: 'pocket',
      ...rewardTexts,
      ...challengeRules,
      ...stateDescription(butler, origin),
      ...onlineParameters,
    }
  })

  api.open('GET', '/api/frequency_rules/:biz', { query: rulesQuery }, async ({ query }) => {
    const { frequencyRules, changedAt } = settingsFile.read()
    return changedAt > query.timestamp ? { ...frequencyRules, timestamp: changedAt } : null
  })

  /** What may not be written in a chat. */
  api.open('GET', '/risk/rule', {}, async () => settingsFile.read().chatRules)

  /** Anything that is answered counts as an update. Whoever has put one off is asked again when it becomes urgent. */
  api.open('POST', '/api/strategies', { body: phone }, async ({ body }) => {
    const { upgrade } = settingsFile.read()
    if (!upgrade || !isNewer(upgrade.version, body.appv)) return null
    return { ...upgrade, id: `${upgrade.version} ${upgrade.pop_windows}` }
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
