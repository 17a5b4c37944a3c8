import { type ReactNode, useRef, useState } from 'react'
import settings from '../../../ui/icons/settings.svg'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { PeriodTitle } from '../../../ui/PeriodTitle'
import { LoadFailedNotice, PictureNotice } from '../../../ui/PictureNotice'
import coins from '../../../ui/pictures/coin-pile.svg'
import emptyMonth from '../../../ui/pictures/empty-month.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { useLongPress } from '../../../ui/useLongPress'
import { useObservable } from '../../../ui/useObservable'
import { BillFlowRow } from '../../bill/list/BillFlowRow'
import { DayCards } from '../../bill/list/DayCards'
import { DayFlowHeader } from '../../bill/list/DayFlowHeader'
import { FlowSkeleton } from '../../bill/list/FlowSkeleton'
import { bookMonthLabel } from '../../book/bookMonths'
import { readAppTypesConfig } from '../../category/categoryConfig'
import styles from './MonthOverviewPage.module.css'
import type { MonthOverviewViewModel } from './MonthOverviewViewModel'
import { MonthTargetCard } from './MonthTargetCard'

interface Props {
  viewModel: MonthOverviewViewModel
}

/** One kind of a month against its target, and its bills day by day. */
export function MonthOverviewPage({ viewModel }: Props) {
  useObservable(viewModel)
  const scroller = useRef<HTMLDivElement>(null)
  const [config] = useState(readAppTypesConfig)
  const kinds = [viewModel.flowType.value]
  const days = viewModel.monthSummary.valueOrNull?.list ?? []
  const month = bookMonthLabel(viewModel.month.value)
  return (
    <LoadStatePageScaffold
      title="月度总览"
      titleView={<PeriodTitle text={month} textStyle="medium17_333333" onTap={() => viewModel.pickMonth()} />}
      actions={
        <TapGuard
          className={styles.settings}
          aria-label="规划设置"
          onTap={() => viewModel.openPlanningSettings()}
        >
          <img src={settings} alt="" width={20} height={20} />
        </TapGuard>
      }
    >
      <div ref={scroller} className={styles.body}>
        <MonthTargetCard viewModel={viewModel} />
        <DayCards
          days={days}
          scroller={scroller}
          header={(day) => <DayFlowHeader day={day} kinds={kinds} />}
          row={(bill, day, isLast) => (
            <HeldRow onHold={() => viewModel.deleteBill(bill)}>
              <BillFlowRow
                bill={bill}
                config={config}
                isLast={isLast}
                onTap={() => viewModel.openBill(bill, day)}
              />
            </HeldRow>
          )}
        />
        {days.length === 0 && <NoBills viewModel={viewModel} />}
      </div>
    </LoadStatePageScaffold>
  )
}

function HeldRow({ onHold, children }: { onHold(): void; children: ReactNode }) {
  return <div {...useLongPress(onHold)}>{children}</div>
}

const nothing = {
  expense: { picture: emptyMonth, text: '暂无支出明细\n快去记一笔吧~' },
  income: { picture: emptyMonth, text: '暂无收入明细\n快去记一笔吧~' },
  store: { picture: coins, text: '暂无存钱明细\n快去创建存钱计划吧~' },
}

function NoBills({ viewModel }: Props) {
  const { planned } = viewModel
  if (!planned) return null
  if (viewModel.monthSummary.hasValue)
    return (
      <div className={styles.empty}>
        <PictureNotice {...nothing[planned.value]} textStyle="regular13_999999" gap={8} height={116} />
      </div>
    )
  if (viewModel.loadState.value !== 'error') return <FlowSkeleton />
  return <LoadFailedNotice onRetry={() => viewModel.loadMonthFlowsByType()} />
}
