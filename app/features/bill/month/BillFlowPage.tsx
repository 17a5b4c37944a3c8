import { formatDate } from '../../../../shared/dates'
import { BelongType, FlowType } from '../../../../shared/records/bill'
import { LoadFailedNotice, PictureNotice } from '../../../ui/PictureNotice'
import emptyMonth from '../../../ui/pictures/empty-month.svg'
import { useObservable } from '../../../ui/useObservable'
import { DailyFlowListView, EmptyDay } from '../list/DailyFlowListView'
import type { BillFlowPageViewModel } from './BillFlowPageViewModel'
import { CalendarCard } from './CalendarCard'

const colorOf = (type: FlowType) => (type === FlowType.income ? '#ffa0a8' : '#8fc9f6')

/** The month's sums and its calendar above its bills. */
export function BillFlowPage({ viewModel }: { viewModel: BillFlowPageViewModel }) {
  useObservable(viewModel)
  const { flowType, month, belongFilter, selectedDay, figures } = viewModel
  const { total, dailyAverage, byDay, days } = figures
  const color = colorOf(flowType)
  const isLoaded = viewModel.monthSummary.hasValue
  const elsewhere = viewModel.otherMonthOfSelectedDay
  return (
    <DailyFlowListView
      days={isLoaded ? days : []}
      source="账单流水页"
      markerColor={color}
      gapAbove
      header={
        <CalendarCard
          color={color}
          scopes={BelongType.members}
          chosenScope={belongFilter.value}
          onChooseScope={(owner) => {
            belongFilter.value = owner
          }}
          figures={[
            [`月总${flowType.label}`, isLoaded ? total : null],
            [`日均${flowType.label}`, isLoaded ? dailyAverage : null],
          ]}
          calendar={{
            period: 'month',
            anchor: formatDate(new Date(month.year, month.month - 1)),
            selected: selectedDay.valueOrNull,
            flowType,
            scope: belongFilter.value,
            amounts: byDay,
            onSelect: (day) => viewModel.selectFlowPageDay(day),
          }}
        />
      }
      emptyDayView={
        <EmptyDay text={elsewhere ? `这天属于${elsewhere.month}月\n换个月份看看吧~` : undefined} />
      }
      footer={(days.length === 0 || !isLoaded) && <NoBills viewModel={viewModel} />}
    />
  )
}

function NoBills({ viewModel }: { viewModel: BillFlowPageViewModel }) {
  if (viewModel.monthSummary.hasValue)
    return (
      <PictureNotice
        picture={emptyMonth}
        height={116}
        text={`暂无${viewModel.flowType.label}明细\n快去记一笔吧~`}
      />
    )
  if (viewModel.busy) return <div style={{ height: 16 }} />
  return <LoadFailedNotice onRetry={() => viewModel.loadMonthFlowSummary()} />
}
