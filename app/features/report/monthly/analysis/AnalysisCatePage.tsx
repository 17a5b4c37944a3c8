import type { MonthlyReportModel } from '../../../../../shared/records/monthlyReport'
import { classes } from '../../../../ui/classes'
import { RingChartView } from '../../../../ui/drawings/RingChartView'
import { RoundProgressBar } from '../../../../ui/marks'
import { RollingNumberText } from '../../../../ui/motion/RollingNumberText'
import { RoundedImage } from '../../../../ui/pictures'
import { useObservable } from '../../../../ui/useObservable'
import styles from './AnalysisCatePage.module.css'
import type { AnalysisCateViewModel } from './AnalysisCateViewModel'
import { AnimatedSlideInItem, FadeInItem } from './AnimatedSlideInItem'
import { categoryColour } from './categoryColour'
import { MarkerHighlightDecoration } from './MarkerHighlightDecoration'
import { ContinuedPageFrame } from './ReportAnalysisPageFrame'

export function AnalysisCatePage({ viewModel }: { viewModel: AnalysisCateViewModel }) {
  const { report, title, summary, categories } = viewModel
  return (
    <ContinuedPageFrame viewModel={viewModel}>
      <AnimatedSlideInItem by={title}>
        <h1 className="medium15_333333">核心消费分布</h1>
      </AnimatedSlideInItem>
      <AnimatedSlideInItem by={summary} className={styles.summary}>
        {report.part_2.desc && (
          <MarkerHighlightDecoration thickness={12} shift={-4}>
            {report.part_2.desc}
          </MarkerHighlightDecoration>
        )}
      </AnimatedSlideInItem>
      <ShareRing viewModel={viewModel} />
      <ol className={styles.categories}>
        {categories.map((category, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the ranks of a report stay as they are
          <CategoryRow key={index} {...category} rank={index + 1} report={report} />
        ))}
      </ol>
    </ContinuedPageFrame>
  )
}

const ring = { size: 209, strokeWidth: 25 }

function ShareRing({ viewModel }: { viewModel: AnalysisCateViewModel }) {
  const { report, emptyRing, shareRing, ringSweep, shareText } = viewModel
  const isPlayed = useObservable(ringSweep)
  const isRolled = useObservable(viewModel.rolledShare)
  const segments = report.part_2.detail.map((category) => ({
    share: category.proportion / 100,
    color: categoryColour(report, category.amount_type_name),
  }))
  return (
    <div className={styles.ring}>
      <FadeInItem by={emptyRing}>
        <RingChartView segments={[]} {...ring} />
      </FadeInItem>
      <FadeInItem by={shareRing}>
        <RingChartView segments={segments} {...ring} isPlayed={isPlayed} />
      </FadeInItem>
      <FadeInItem by={shareRing} className={styles.share}>
        <p className="regular14_666666">前三类目占比</p>
        <p className={styles.figure}>
          <span className={styles.turning}>
            <span className={classes(isRolled && styles.gone)} aria-hidden={isRolled}>
              00.00
            </span>
            {isRolled && (
              <span className={styles.come}>
                <RollingNumberText template="00.00" value={shareText} />
              </span>
            )}
          </span>
          <sup>%</sup>
        </p>
      </FadeInItem>
    </div>
  )
}

type RowProps = AnalysisCateViewModel['categories'][number] & { rank: number; report: MonthlyReportModel }

function CategoryRow({ category, row, bar, rank, report }: RowProps) {
  const isFilled = useObservable(bar)
  const { amount_type_icon, amount_type_name: name, proportion } = category
  return (
    <li>
      <AnimatedSlideInItem by={row}>
        <MarkerHighlightDecoration thickness={6} shift={-2}>
          <span className="dinproM14_333333">No.{rank}</span>
        </MarkerHighlightDecoration>
        <p className={styles.category}>
          <RoundedImage source={amount_type_icon} width={24} radius={12} />
          <span className="medium14_333333">{name}</span>
          <span className="dinproM15_333333">{proportion.toFixed(2)}%</span>
        </p>
        <RoundProgressBar
          label={name}
          value={isFilled ? proportion / 100 : 0}
          background="#f1f1f1"
          fill={categoryColour(report, name)}
          course={bar}
        />
      </AnimatedSlideInItem>
    </li>
  )
}
