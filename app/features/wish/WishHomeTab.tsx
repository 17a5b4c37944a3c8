import { WishPlanType } from '../../../shared/records/plan'
import { classes } from '../../ui/classes'
import plus from '../../ui/icons/plus.svg'
import { LoadStateView } from '../../ui/LoadStatePageScaffold'
import { TapGuard } from '../../ui/TapGuard'
import { SwipedPages } from '../../ui/tabs'
import { useObservable } from '../../ui/useObservable'
import { SavingsPlanCard } from '../plan/SavingsPlanCard'
import { openNewVault } from '../vault/openVault'
import { VaultList } from '../vault/VaultList'
import { Shore, WishPond } from './pond/WishPond'
import styles from './WishHomeTab.module.css'
import type { WishHomeViewModel } from './WishHomeViewModel'

const { cashbox, history } = WishPlanType

/** What the two wish for, what they save by plan, and their vaults. */
export function WishHomeTab({ viewModel }: { viewModel: WishHomeViewModel }) {
  useObservable(viewModel)
  const { pond } = viewModel
  return (
    <div ref={pond.scroll.attach} className={styles.tab}>
      <div className={styles.pond}>
        <WishPond viewModel={pond} />
      </div>
      <div className={styles.water} />
      <section className={styles.plans} aria-label="计划和小金库">
        <Shore viewModel={pond} />
        {viewModel.loadState === 'done' ? (
          <PlanArea viewModel={viewModel} />
        ) : (
          <LoadStateView
            hasFailed={viewModel.loadState === 'error'}
            retry={() => viewModel.refreshWishHome()}
          />
        )}
      </section>
    </div>
  )
}

/** Without a plan there are only the vaults. */
function PlanArea({ viewModel }: { viewModel: WishHomeViewModel }) {
  const { plans, planTab } = viewModel
  const vaults = <VaultList vaults={viewModel.vaultList.value} />
  const choose = (tab: WishPlanType) => {
    planTab.value = tab
  }
  if (plans.length === 0)
    return (
      <>
        <h2 className={styles.row}>{cashbox.label}</h2>
        <div className={styles.page}>{vaults}</div>
      </>
    )
  return (
    <>
      <PlanTabs viewModel={viewModel} />
      <SwipedPages tabs={WishPlanType.members} chosen={planTab.value} onChoose={choose}>
        {(tab) => (
          <div className={classes(styles.page, tab === history && styles.history)}>
            {tab === cashbox ? vaults : plans.map((plan) => <SavingsPlanCard key={plan.id} plan={plan} />)}
          </div>
        )}
      </SwipedPages>
    </>
  )
}

function PlanTabs({ viewModel: { planTab, plans } }: { viewModel: WishHomeViewModel }) {
  return (
    <div className={styles.row}>
      <div className={styles.tabs} role="tablist">
        {WishPlanType.members.map((tab) => (
          <button
            key={tab.name}
            type="button"
            role="tab"
            aria-selected={tab === planTab.value}
            onClick={() => {
              planTab.value = tab
            }}
          >
            {tab.label}
            {tab === history && plans.some(({ dot }) => dot) && <i className={styles.dot} />}
          </button>
        ))}
      </div>
      <TapGuard className={styles.add} aria-label="新建小金库" onTap={() => openNewVault('存钱tab+号')}>
        <img src={plus} alt="" width={18} height={18} />
      </TapGuard>
    </div>
  )
}
