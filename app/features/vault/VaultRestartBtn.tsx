import type { LatestVaultPlanModel, VaultPlanModel } from '../../../shared/records/vault'
import { appEventBus } from '../../core/AppEventBus'
import { getLogger } from '../../core/log'
import { pause } from '../../core/pause'
import { appRouter } from '../../core/router'
import { apiDelete } from '../../net/apiRequest'
import { EmojiText } from '../../ui/Emoji'
import { whileLoading } from '../../ui/loading'
import { TapGuard } from '../../ui/TapGuard'
import { VaultEvent } from './events'
import styles from './VaultRestartBtn.module.css'
import { vaultAmount } from './vaultPlans'

/** An automatic plan has made all its savings. */
export function VaultRestartBtn({ latest: { plan, vault_id } }: { latest: LatestVaultPlanModel }) {
  if (!plan) return null
  return (
    <section className={styles.card}>
      <div>
        <h2 className="medium14_333333">
          <EmojiText text={`🎉「${plan.name}」计划已完成`} size={16} />
        </h2>
        <p className="regular13_666666">累计攒入{vaultAmount(plan.current)}</p>
      </div>
      <TapGuard className={styles.restart} onTap={() => restartLatestVaultPlan(plan, vault_id)}>
        重启计划
      </TapGuard>
    </section>
  )
}

/** The card has done its work then. Who leaves the form finds the vault below it. */
async function restartLatestVaultPlan(initialPlan: VaultPlanModel, id: number): Promise<void> {
  if (!(await whileLoading(deleteLatestVaultPlan)))
    return getLogger('VaultRestartBtn').info('delete latest plan failed')
  appEventBus().fireEvent(new VaultEvent())
  void appRouter().push('/vault/detail', { id })
  await pause(50)
  void appRouter().push('/vault/plan/create', { id, initialPlan })
}

async function deleteLatestVaultPlan(): Promise<boolean> {
  return (await apiDelete('/api/vault/plan/latest')).isSuccess
}
