import { CalenderType } from '../../../../shared/records/billChoices'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { SegmentedTabs, SlidingPages } from '../../../ui/tabs'
import { useObservable } from '../../../ui/useObservable'
import styles from './CalendarReportPage.module.css'
import { CalendarReportTab } from './CalendarReportTab'
import type { CalendarReportTabs } from './CalendarReportTabs'

export function CalendarReportPage({ viewModel }: { viewModel: CalendarReportTabs }) {
  const tabs = useObservable(viewModel.tabs)
  const shown = useObservable(viewModel.shownKind)
  return (
    <LoadStatePageScaffold
      title="日历"
      titleView={
        <div>
          <SegmentedTabs<CalenderType>
            className={styles.periods}
            tabs={CalenderType.members}
            chosen={shown}
            onChoose={(kind) => viewModel.showTab(kind)}
          />
        </div>
      }
      backdrop={<div className={styles.band} />}
    >
      <SlidingPages<CalenderType> tabs={CalenderType.members} chosen={shown}>
        {(kind) => {
          const tab = tabs.find(({ periodKind }) => periodKind === kind)
          return tab && <CalendarReportTab viewModel={tab} />
        }}
      </SlidingPages>
    </LoadStatePageScaffold>
  )
}
