import { LayoutStyle } from '../../../ui/LayoutStyle'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { useObservable } from '../../../ui/useObservable'
import { pointChange } from './earnings'
import type { PointRecordsViewModel } from './PointRecordsViewModel'
import { momentText, RecordCard, RecordList } from './RecordList'

export function PointDetailsPage({ viewModel }: { viewModel: PointRecordsViewModel }) {
  useObservable(viewModel)
  return (
    <LoadStatePageScaffold
      title="积分明细"
      layout={LayoutStyle.custom}
      bodyTop={110}
      loadState={viewModel.loadState.value}
      onRetry={() => viewModel.loadPointRecords()}
    >
      <RecordList emptyText="近30天暂无积分明细" ending="仅展示近30天积分明细">
        {viewModel.records.items.map(({ reason, datetime, point }, index) => (
          <RecordCard
            // biome-ignore lint/suspicious/noArrayIndexKey: records have no ids, and the list is replaced as a whole
            key={index}
            title={reason}
            details={momentText(datetime)}
            detailsStyle="medium13_999999"
          >
            <span className="medium14_333333">{pointChange(point)}</span>
          </RecordCard>
        ))}
      </RecordList>
    </LoadStatePageScaffold>
  )
}
