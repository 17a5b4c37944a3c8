import { useRef, useState } from 'react'
import { VList, type VListHandle } from 'virtua'
import { pause } from '../../../core/pause'
import { today } from '../../../host/today'
import { RoundBackButton, SecondaryButton } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import more from '../../../ui/icons/more.svg'
import { LayoutStyle } from '../../../ui/LayoutStyle'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { showActionSheet } from '../../../ui/sheets/ActionSheet'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { CoinScene } from './coins/CoinScene'
import { PlanPeriodCard } from './PlanPeriodCard'
import { PlanSummaryCard } from './PlanSummaryCard'
import { presentPeriodOf } from './planPeriodRows'
import styles from './SavingsPlanDetailPage.module.css'
import type { SavingsPlanDetailVM } from './SavingsPlanDetailVM'

/** A plan in which both save. */
export function SavingsPlanDetailPage({ viewModel }: { viewModel: SavingsPlanDetailVM }) {
  useObservable(viewModel)
  const { plan } = viewModel.detail.value
  const showPlanMenu = () =>
    showActionSheet([
      {
        label: <span className="medium17_E26955">删除</span>,
        onTap: () => viewModel.deletePlanWithConfirm(),
      },
    ])
  return (
    <LoadStatePageScaffold
      title={plan?.name ?? '攒钱计划'}
      titleView={<i />}
      layout={LayoutStyle.fromTop}
      loadState={viewModel.loadState.value}
      onRetry={() => viewModel.retry()}
      actions={plan && <RoundBackButton label="更多" icon={more} onTap={showPlanMenu} />}
    >
      <PlanBody viewModel={viewModel} />
    </LoadStatePageScaffold>
  )
}

/** With its margins, so that the list knows where a period lies before it has drawn it. */
const cardHeight = 120
/** Scrolled so far, what comes reaches the buttons at the top. */
const headLeaves = 130
/** Those that show before somebody scrolls. */
const firstCards = 3
/** ms in which the list shows what it has scrolled to */
const drawTime = 100

function PlanBody({ viewModel }: { viewModel: SavingsPlanDetailVM }) {
  const { plan } = viewModel.detail.value
  const coinGame = viewModel.coinGame.valueOrNull
  const list = useRef<VListHandle>(null)
  const present = presentPeriodOf(viewModel.rows.items, useObservable(today))
  const [isPresentFar, setPresentFar] = useState(present >= firstCards)
  const [isHeadAway, setHeadAway] = useState(false)
  const presentCard = useRef<HTMLButtonElement>(null)
  /** Whoever can't see it goes on from there. */
  const toPresent = async () => {
    list.current?.scrollToIndex(present + 1, { align: 'center' })
    await pause(drawTime)
    presentCard.current?.focus({ preventScroll: true })
  }
  const look = (top: number) => {
    // The head of the page is an item too.
    const way = (list.current?.getItemOffset(present + 1) ?? 0) - top
    setHeadAway(top > headLeaves)
    setPresentFar(present >= 0 && (way < 0 || way > (list.current?.viewportSize ?? 0) - cardHeight))
  }
  return (
    <>
      <VList ref={list} className={styles.list} itemSize={cardHeight} keepMounted={[0]} onScroll={look}>
        <div>
          <header className={styles.header}>
            {coinGame && <CoinScene scene={coinGame} />}
            <h1 className="medium15_333333">{plan?.name}</h1>
          </header>
          {plan && <PlanSummaryCard plan={plan} />}
        </div>
        {viewModel.rows.items.map((period, index) => (
          <PlanPeriodCard
            key={period.self.date}
            isFreePlan={viewModel.isFree}
            period={period}
            index={index}
            isPresent={index === present}
            ref={index === present ? presentCard : undefined}
            onTap={() => viewModel.onPeriodTapped(true, index)}
          />
        ))}
        <footer className={styles.footer}>
          {viewModel.canEnd && (
            <SecondaryButton onTap={() => viewModel.confirmContinueFreePlan()}>
              金额达成 提前结束
            </SecondaryButton>
          )}
        </footer>
      </VList>
      <p className={classes(styles.bar, isHeadAway && styles.shown, 'medium15_333333')} aria-hidden>
        {plan?.name}
      </p>
      {isPresentFar && (
        <TapGuard className={`${styles.present} medium13_333333`} onTap={toPresent}>
          回到本期
        </TapGuard>
      )}
    </>
  )
}
