import type { CashPoolRecordModel } from '../../../../shared/records/welfare'
import { cashText } from '../../../core/amounts'
import { toChineseNumeral } from '../../../core/toChineseNumeral'
import { ShadowCard } from '../../../ui/buttons'
import { EmptyStateView } from '../../../ui/PictureNotice'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import styles from './CashPoolHistoryPage.module.css'
import type { CashPoolHistoryViewModel } from './CashPoolHistoryViewModel'

export function CashPoolHistoryPage({ viewModel }: { viewModel: CashPoolHistoryViewModel }) {
  const records = useObservable(viewModel.records)
  const hasFailed = useObservable(viewModel.loadState) === 'error'
  return (
    <TitledPageScaffold
      title="历史瓜分记录"
      loadState={hasFailed ? 'error' : 'done'}
      onRetry={() => viewModel.retry()}
    >
      {records.length === 0 && <EmptyStateView text="暂无瓜分记录" />}
      {records.map((record) => (
        <PeriodCard key={record.pool_id} record={record} />
      ))}
    </TitledPageScaffold>
  )
}

function PeriodCard({ record }: { record: CashPoolRecordModel }) {
  const { pool_id, start_date, end_date, total_cash, avg_cash, most_cash, self_cash } = record
  const period = `第${toChineseNumeral(pool_id)}期 ${start_date}—${end_date}`
  const sums = { 最终奖池现金: total_cash, 平均瓜分: avg_cash, 最高瓜分: most_cash }
  return (
    <ShadowCard className={styles.card}>
      <section aria-label={period}>
        <h2 className="medium14_333333">{period}</h2>
        <dl className={styles.sums}>
          {Object.entries(sums).map(([name, cents]) => (
            <div key={name}>
              <dt className="regular13_999999">{name}</dt>
              <dd className="dinproM17_333333">{cashText(cents)}</dd>
            </div>
          ))}
        </dl>
        <p className={styles.own}>
          我的瓜分 <strong>{cashText(self_cash)}</strong>
        </p>
      </section>
    </ShadowCard>
  )
}
