import type { CSSProperties } from 'react'
import { formatDate } from '../../../../shared/dates'
import { BelongType, FlowType } from '../../../../shared/records/bill'
import { formatFlowAmount } from '../../../core/amounts'
import { ShadowCard } from '../../../ui/buttons'
import { LoadFailedNotice, PictureNotice } from '../../../ui/PictureNotice'
import emptyMonth from '../../../ui/pictures/empty-month.svg'
import { SegmentedTabs } from '../../../ui/tabs'
import { useObservable } from '../../../ui/useObservable'
import { DailyFlowListView } from '../list/DailyFlowListView'
import styles from './BillFlowPage.module.css'
import type { BillFlowPageViewModel } from './BillFlowPageViewModel'
import { CalendarGridView } from './CalendarGridView'

const colorOf = (type: FlowType) => (type === FlowType.income ? '#ffa0a8' : '#8fc9f6')

/** The month's sums and its calendar above its bills. */
export function BillFlowPage({ viewModel }: { viewModel: BillFlowPageViewModel }) {
  useObservable(viewModel)
  const { flowType, month, belongFilter, selectedDay, figures } = viewModel
  const { total, dailyAverage, byDay, days } = figures
  const color = colorOf(flowType)
  return (
    <DailyFlowListView
      days={days}
      source="账单流水页"
      markerColor={color}
      gapAbove
      header={
        <ShadowCard className={styles.card}>
          <div style={{ '--color': color } as CSSProperties}>
            <SegmentedTabs
              className={styles.owners}
              tabs={BelongType.members}
              chosen={belongFilter.value}
              onChoose={(owner) => {
                belongFilter.value = owner
              }}
            />
            <dl className={styles.figures}>
              <Figure label={`月总${flowType.label}`} cents={total} />
              <Figure label={`日均${flowType.label}`} cents={dailyAverage} />
            </dl>
          </div>
          <CalendarGridView
            period="month"
            anchor={formatDate(new Date(month.year, month.month - 1))}
            selected={selectedDay.valueOrNull}
            flowType={flowType}
            scope={belongFilter.value}
            amounts={byDay}
            onSelect={(day) => viewModel.selectFlowPageDay(day)}
          />
        </ShadowCard>
      }
      footer={days.length === 0 && <NoBills viewModel={viewModel} />}
    />
  )
}

function Figure({ label, cents }: { label: string; cents: number }) {
  return (
    <div>
      <dt className="regular13_666666">{label}</dt>
      <dd className="dinproM15_333333">{formatFlowAmount(cents)}</dd>
    </div>
  )
}

function NoBills({ viewModel }: { viewModel: BillFlowPageViewModel }) {
  if (viewModel.monthSummary.hasValue)
    return <PictureNotice picture={emptyMonth} text={`暂无${viewModel.flowType.label}明细\n快去记一笔吧~`} />
  if (viewModel.busy.value) return null
  return <LoadFailedNotice onRetry={() => viewModel.loadMonthFlowSummary()} />
}
