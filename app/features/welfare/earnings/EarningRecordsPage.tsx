import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { SwipedPages, TabBar } from '../../../ui/tabs'
import { useObservable } from '../../../ui/useObservable'
import styles from './EarningRecordsPage.module.css'
import type { EarningRecordsViewModel } from './EarningRecordsViewModel'
import { cashChange, coinChange, EarningHistoryTabType } from './earnings'
import { momentText, RecordCard, RecordList } from './RecordList'
import { TitleAction } from './TitleAction'

const { coin, cash } = EarningHistoryTabType

export function EarningRecordsPage({ viewModel }: { viewModel: EarningRecordsViewModel }) {
  useObservable(viewModel)
  const hasFailed = viewModel.loadState.value === 'error'
  const tab = useObservable(viewModel.tab)
  const choose = (type: EarningHistoryTabType) => {
    viewModel.tab.value = type
  }
  return (
    <LoadStatePageScaffold
      title="收益记录"
      actions={<TitleAction onTap={() => viewModel.explainEarnings()}>说明</TitleAction>}
      loadState={hasFailed ? 'error' : 'done'}
      onRetry={() => viewModel.loadEarningHistory()}
    >
      <div className={styles.tabs}>
        <TabBar
          tabs={[coin.label, cash.label]}
          chosen={tab.label}
          onChoose={(label) => choose(label === cash.label ? cash : coin)}
          indicator={<i className={styles.chosen} />}
        />
      </div>
      <div className={styles.pages}>
        <SwipedPages tabs={EarningHistoryTabType.members} chosen={tab} onChoose={choose}>
          {(type) => <EarningRecords type={type} viewModel={viewModel} />}
        </SwipedPages>
      </div>
    </LoadStatePageScaffold>
  )
}

function EarningRecords({
  type,
  viewModel,
}: {
  type: EarningHistoryTabType
  viewModel: EarningRecordsViewModel
}) {
  const [records, change] =
    type === coin ? [viewModel.coinRecords, coinChange] : [viewModel.cashRecords, cashChange]
  return (
    <RecordList emptyText="最近30天暂无记录" ending="最多查看近30天的明细记录" endingGap={40}>
      {records.items.map(({ title, date, amount }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: records have no ids, and the list is replaced as a whole
        <RecordCard key={index} title={title} details={momentText(date)}>
          <span className="medium14_333333">{change(amount)}</span>
        </RecordCard>
      ))}
    </RecordList>
  )
}
