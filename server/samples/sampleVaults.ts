import { VaultPlayWay } from '../../shared/records/vault'
import type { Tell } from '../core/Api'
import type { Change } from '../core/database'
import { covers } from '../features/plan/covers'
import { askInAlipay, decide, type Operation } from '../features/vault/moveMoneyOnce'

/** Everything in it was confirmed in Alipay, as if the person had done it just now. */
export async function openSampleVault(change: Change, tell: Tell, userId: number): Promise<void> {
  const confirm = async (vaultId: number | null, asked: Operation) => {
    const operation = await askInAlipay(change, userId, vaultId, asked)
    await decide(change, tell, operation, true)
    return operation.id
  }
  const plan = { name: '奶茶钱', amount: 1500, calendar_type: VaultPlayWay.daily.value, plan_times: 30 }
  const cover = covers[0]?.path ?? ''
  const id = await confirm(null, { kind: 'open', name: '旅行基金', cover, plan })
  await confirm(id, { kind: 'store', amount: 120_000 })
  await confirm(id, { kind: 'withdraw', amount: 8_850 })
}
