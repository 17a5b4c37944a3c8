import { FlowType } from '../../../../shared/records/bill'
import { FormBillEnum } from '../../../../shared/records/billChoices'
import next from '../../../ui/icons/next.svg'
import { LoadFailedNotice } from '../../../ui/PictureNotice'
import { TapGuard } from '../../../ui/TapGuard'
import { RoundedTabIndicator, TabBar } from '../../../ui/tabs'
import { useObservable } from '../../../ui/useObservable'
import { DailyFlowListView } from '../../bill/list/DailyFlowListView'
import { FlowSkeleton } from '../../bill/list/FlowSkeleton'
import { CalendarCard } from '../../bill/month/CalendarCard'
import { reportScopeColours, scopesOf } from '../reportScopes'
import styles from './CalendarReportPage.module.css'
import type { CalendarReportViewModel } from './CalendarReportViewModel'

const flowTypes: readonly FlowType[] = [FlowType.expense, FlowType.income, FlowType.store]

/** One calendar, and the bills of the day or month that is selected in it. */
export function CalendarReportTab({ viewModel }: { viewModel: CalendarReportViewModel }) {
  useObservable(viewModel)
  const { periodKind, isYear, billsState, shownGroups } = viewModel
  const type = viewModel.flowType.value
  const color = reportScopeColours[type.value].all
  const scope = viewModel.belongScope.value
  const { total, average, amounts } = viewModel.figures
  return (
    <>
      <TapGuard className={styles.period} onTap={() => viewModel.pickPeriod()}>
        <span className="medium15_333333">{viewModel.calendarPeriodLabel}</span>
        <img src={next} alt="" width={16} height={16} />
      </TapGuard>
      <DailyFlowListView
        days={shownGroups}
        source="日历页"
        markerColor={color}
        gapAbove
        header={
          <div className={styles.card}>
            <CalendarCard
              color={color}
              scopes={scopesOf(type)}
              chosenScope={scopesOf(type).find(({ belongType }) => belongType === scope) ?? FormBillEnum.all}
              onChooseScope={({ position }) => viewModel.selectCalendarScope(position)}
              figures={[
                [`${periodKind.label}总${type.label}`, total],
                [`${isYear ? '月' : '日'}均${type.label}`, average],
              ]}
              hasFullAmounts
              calendar={{
                period: periodKind.value,
                anchor: viewModel.periodStart.value,
                selected: viewModel.selectedDate.value,
                flowType: type,
                scope,
                amounts,
                onSelect: (day) => viewModel.selectCalendarDay(day),
              }}
            >
              <KindTabs viewModel={viewModel} />
            </CalendarCard>
          </div>
        }
        footer={
          shownGroups.length === 0 &&
          (billsState === 'error' ? (
            <LoadFailedNotice onRetry={() => viewModel.retryBills()} />
          ) : (
            <FlowSkeleton />
          ))
        }
      />
    </>
  )
}

function KindTabs({ viewModel }: { viewModel: CalendarReportViewModel }) {
  const labelOf = (type: FlowType) => `本${viewModel.periodKind.label}${type.label}`
  return (
    <div className={styles.kinds}>
      <TabBar
        tabs={flowTypes.map(labelOf)}
        chosen={labelOf(viewModel.flowType.value)}
        indicator={<RoundedTabIndicator height={4} />}
        onChoose={(label) => {
          const type = flowTypes.find((one) => labelOf(one) === label)
          if (type) viewModel.selectCalendarFlowType(type)
        }}
      />
    </div>
  )
}
