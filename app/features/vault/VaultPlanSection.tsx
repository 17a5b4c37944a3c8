import type { VaultPlanModel } from '../../../shared/records/vault'
import { PrimaryButton, ShadowCard } from '../../ui/buttons'
import { Emoji } from '../../ui/Emoji'
import plus from '../../ui/icons/plus.svg'
import { ThinDivider } from '../../ui/marks'
import { SwipeRow } from '../../ui/SwipeRow'
import { TapGuard } from '../../ui/TapGuard'
import type { VaultDetailViewModel } from './VaultDetailViewModel'
import styles from './VaultPlanSection.module.css'
import { isEnded, vaultAmount, vaultPlanSummaryLabel } from './vaultPlans'

/** The plans by which a vault fills by itself. */
export function VaultPlanSection({ viewModel }: { viewModel: VaultDetailViewModel }) {
  const { isOwnVault } = viewModel
  const plans = viewModel.vaultDetail.valueOrNull?.plan_list
  const add = () => viewModel.openVaultPlanCreate()
  return (
    <section className={styles.section}>
      <header>
        <h2 className="medium14_333333">攒钱计划</h2>
        {isOwnVault && (
          <TapGuard onTap={add} aria-label="新建攒钱计划">
            <img src={plus} alt="" width={18} height={18} />
          </TapGuard>
        )}
      </header>
      {plans?.map((plan) => (
        <ShadowCard key={plan.id} className={styles.plan}>
          {isOwnVault ? (
            <SwipeRow
              action={<span className="medium14_FFFFFF">删除</span>}
              actionWidth={60}
              actionClass={styles.delete}
              label={`删除${plan.name}`}
              isOnlyWay
              onAction={() => viewModel.deleteVaultPlan(plan.id)}
            >
              <VaultPlan plan={plan} />
            </SwipeRow>
          ) : (
            <VaultPlan plan={plan} />
          )}
        </ShadowCard>
      ))}
      {plans?.length === 0 && (
        <ShadowCard className={styles.empty}>
          <Emoji emoji="🧋" size={120} />
          <p className="regular14_999999">每天攒入一杯奶茶钱</p>
          <p className="regular14_999999">一年后小金库可收获</p>
          <p className={styles.example}>¥5000.00</p>
          {isOwnVault && (
            <PrimaryButton className={styles.add} onTap={add}>
              <img src={plus} alt="" width={20} height={20} />
              快速新建攒钱计划
            </PrimaryButton>
          )}
        </ShadowCard>
      )}
    </section>
  )
}

function VaultPlan({ plan }: { plan: VaultPlanModel }) {
  return (
    <div className={styles.content}>
      <div className={styles.row}>
        <h3 className="medium14_333333">{plan.name}</h3>
        <span className="medium13_666666">
          累计已攒入<strong className="medium14_333333">{vaultAmount(plan.current)}</strong>
        </span>
      </div>
      <ThinDivider />
      <p className="regular13_999999">{isEnded(plan) ? '已结束' : vaultPlanSummaryLabel(plan)}</p>
    </div>
  )
}
