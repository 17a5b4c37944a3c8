import { SecondaryButton } from '../../../ui/buttons'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import styles from './LastMonthReportPage.module.css'
import type { LastMonthReportViewModel } from './LastMonthReportViewModel'
import { WordCloudLockedView } from './WordCloudLockedView'
import { WordCloudView } from './WordCloudView'

const cloud = { width: 335, height: 198 }

export function LastMonthReportPage({ viewModel }: { viewModel: LastMonthReportViewModel }) {
  useObservable(viewModel)
  const { year, month } = viewModel.month
  return (
    <LoadStatePageScaffold title="AI月报" background="var(--yellow)">
      <div className={styles.page}>
        <p className="medium17_333333">{year}年</p>
        <h1 className="medium17_333333">
          <strong className="figure">{month}</strong>月
        </h1>
        <div className={styles.cloud} style={cloud}>
          <Cloud viewModel={viewModel} />
        </div>
        <SecondaryButton className={styles.create} onTap={() => viewModel.createReport()}>
          生成本月的账单分析
        </SecondaryButton>
        <TapGuard className="regular14_666666" onTap={() => viewModel.openReportList()}>
          历史记录
        </TapGuard>
      </div>
    </LoadStatePageScaffold>
  )
}

function Cloud({ viewModel }: { viewModel: LastMonthReportViewModel }) {
  const { list, count } = viewModel.wordCloud.value
  if (list.length > 0) return <WordCloudView words={list} style="cloudWhite" {...cloud} />
  return count < 1 ? null : <WordCloudLockedView threshold={count} {...cloud} />
}
