import type { FlowType } from '../../../../shared/records/bill'
import { classes } from '../../../ui/classes'
import calendar from '../../../ui/icons/calendar.svg'
import location from '../../../ui/icons/location.svg'
import { LoadFailedNotice } from '../../../ui/PictureNotice'
import { TapGuard } from '../../../ui/TapGuard'
import { SegmentedTabs, SlidingPages } from '../../../ui/tabs'
import { useObservable } from '../../../ui/useObservable'
import { FlowSkeleton } from '../../bill/list/FlowSkeleton'
import { PeriodChip } from '../PeriodChip'
import { ReportFlowTypeTab } from './ReportFlowTypeTab'
import { type ReportFormHomeViewModel, reportFlowTypes } from './ReportFormHomeViewModel'
import styles from './ReportViewPage.module.css'

/** The reports: a tab of the home page, and a page of their own. */
export function ReportViewPage({ viewModel }: { viewModel: ReportFormHomeViewModel }) {
  useObservable(viewModel)
  const chosen = viewModel.flowType.value
  const state = viewModel.loadState
  return (
    <div className={styles.page}>
      <SegmentedTabs<FlowType>
        className={styles.tabs}
        tabs={reportFlowTypes}
        chosen={chosen}
        onChoose={(type) => viewModel.chooseFlowType(type)}
      />
      <DateRow viewModel={viewModel} />
      <div className={styles.body}>
        {state === 'error' && <LoadFailedNotice onRetry={() => viewModel.reload()} />}
        {state === 'loading' && (
          <div className={styles.skeleton}>
            <FlowSkeleton />
          </div>
        )}
        <div className={classes(styles.report, styles[state])} inert={state !== 'done'}>
          <SlidingPages<FlowType> tabs={reportFlowTypes} chosen={chosen}>
            {(type) => <ReportFlowTypeTab viewModel={viewModel} type={type} />}
          </SlidingPages>
        </div>
      </div>
    </div>
  )
}

function DateRow({ viewModel }: { viewModel: ReportFormHomeViewModel }) {
  const { dateController } = viewModel
  useObservable(dateController)
  return (
    <div className={styles.dates}>
      <PeriodChip dateController={dateController} />
      {!dateController.isThisMonth && (
        <TapGuard className={styles.icon} aria-label="回到本月" onTap={() => dateController.showThisMonth()}>
          <img src={location} alt="" width={24} height={24} />
        </TapGuard>
      )}
      <TapGuard className={styles.icon} aria-label="日历" onTap={() => viewModel.openCalendar()}>
        <img src={calendar} alt="" width={24} height={24} />
      </TapGuard>
    </div>
  )
}
