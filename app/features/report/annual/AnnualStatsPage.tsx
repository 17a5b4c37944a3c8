import { amountText, formatSignedAmount, formatWholeYuan } from '../../../core/amounts'
import { ShadowCard } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import arrow from '../../../ui/icons/arrow-down-small.svg'
import next from '../../../ui/icons/next.svg'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { PeriodTitle } from '../../../ui/PeriodTitle'
import { LoadFailedNotice } from '../../../ui/PictureNotice'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { ReportScopeTabs } from '../period/ReportScopeTabs'
import styles from './AnnualStatsPage.module.css'
import type { AnnualStatsViewModel } from './AnnualStatsViewModel'

interface Props {
  viewModel: AnnualStatsViewModel
}

export function AnnualStatsPage({ viewModel }: Props) {
  useObservable(viewModel)
  const hasFailed = viewModel.loadState.value === 'error'
  return (
    <LoadStatePageScaffold
      title="年账单"
      titleView={<PeriodTitle text={`${viewModel.year.value}年`} onTap={() => viewModel.pickYear()} />}
    >
      <div className={styles.page}>
        {hasFailed ? (
          <LoadFailedNotice onRetry={() => viewModel.loadAnnualFlows()} />
        ) : (
          <>
            <YearCard viewModel={viewModel} />
            <MonthTable viewModel={viewModel} />
          </>
        )}
      </div>
    </LoadStatePageScaffold>
  )
}

function YearCard({ viewModel: { scope, summary, loadState } }: Props) {
  const isLoaded = loadState.value === 'done'
  const figures = [
    ['年支出', summary.expense],
    ['年收入', summary.income],
    ['年攒钱', summary.store],
  ] as const
  return (
    <ShadowCard className={styles.year}>
      <header>
        <h2 className="medium15_333333">年度统计</h2>
        <ReportScopeTabs
          chosen={scope.value}
          onChoose={(chosen) => {
            scope.value = chosen
          }}
        />
      </header>
      <p className="regular13_666666">年结余</p>
      <strong className={classes(styles.remain, 'figure')}>
        {isLoaded ? formatSignedAmount(summary.remain ?? 0) : '—'}
      </strong>
      <dl>
        {figures.map(([label, cents]) => (
          <div key={label}>
            <dt className="regular13_666666">{label}</dt>
            <dd className="dinproM15_333333">{isLoaded ? amountText(cents ?? 0) : '—'}</dd>
          </div>
        ))}
      </dl>
    </ShadowCard>
  )
}

/** "-¥9999w+" just fits. */
const longAmount = 8
const columns = ['expense', 'income', 'remain', 'store'] as const

function MonthTable({ viewModel }: Props) {
  const { summary, visibleMonths, loadState } = viewModel
  const isLoaded = loadState.value === 'done'
  const rows = Array.from({ length: visibleMonths.value }, (_, index) => ({
    month: index + 1,
    ...summary.list?.[index],
  }))
  return (
    <ShadowCard className={styles.months}>
      <table>
        <thead>
          <tr className="medium13_333333">
            <th>月份</th>
            <th className={styles.expense}>支出</th>
            <th className={styles.income}>收入</th>
            <th className={styles.remains}>结余</th>
            <th className={styles.store}>攒钱</th>
            <td />
          </tr>
        </thead>
        <tbody>
          {rows.map((row: Record<string, number> & { month: number }) => (
            <tr key={row.month}>
              <th className="medium13_666666">
                <span>{row.month}月</span>
              </th>
              {columns.map((column) => {
                const text = isLoaded ? formatWholeYuan(row[column] ?? 0) : '—'
                return (
                  <td key={column} className={classes('figure', text.length > longAmount && styles.long)}>
                    {text}
                  </td>
                )
              })}
              <td>
                <TapGuard
                  className={styles.open}
                  aria-label={`${row.month}月的报表`}
                  onTap={() => viewModel.openMonth(row.month)}
                >
                  <img src={next} alt="" width={16} height={16} />
                </TapGuard>
              </td>
            </tr>
          ))}
        </tbody>
      </table>
      {visibleMonths.value < 12 && (
        <TapGuard
          className={classes(styles.more, 'medium13_666666')}
          onTap={() => {
            visibleMonths.value = 12
          }}
        >
          展开未来月份
          <img src={arrow} alt="" width={10} height={8} />
        </TapGuard>
      )}
    </ShadowCard>
  )
}
