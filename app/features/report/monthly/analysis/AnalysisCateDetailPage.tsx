import { formatAmountWithWan } from '../../../../core/amounts'
import { classes } from '../../../../ui/classes'
import { RoundProgressBar } from '../../../../ui/marks'
import { RoundedImage } from '../../../../ui/pictures'
import { useObservable } from '../../../../ui/useObservable'
import styles from './AnalysisCateDetailPage.module.css'
import type { AnalysisCateDetailViewModel } from './AnalysisCateDetailViewModel'
import { AnimatedSlideInItem } from './AnimatedSlideInItem'
import { categoryColour } from './categoryColour'
import { MarkerHighlightDecoration } from './MarkerHighlightDecoration'
import { ContinuedPageFrame } from './ReportAnalysisPageFrame'

interface Props {
  viewModel: AnalysisCateDetailViewModel
}

export function AnalysisCateDetailPage({ viewModel }: Props) {
  const { category, amounts, card, setting, analysis } = viewModel
  const figures = [
    ['月消费金额', formatAmountWithWan(category.amount)],
    ['月消费笔数', category.count],
  ] as const
  return (
    <ContinuedPageFrame viewModel={viewModel}>
      <CategoryHeader viewModel={viewModel} />
      <AnimatedSlideInItem by={amounts}>
        <dl className={styles.amounts}>
          {figures.map(([label, figure]) => (
            <div key={label}>
              <dt className="medium14_333333">
                <MarkerHighlightDecoration thickness={6}>{label}</MarkerHighlightDecoration>
              </dt>
              <dd className="dinproM25_333333">{figure}</dd>
            </div>
          ))}
        </dl>
      </AnimatedSlideInItem>
      <AnimatedSlideInItem by={card} className={styles.card}>
        <AnimatedSlideInItem by={setting}>
          <h2 className="medium15_333333">消费环境</h2>
          <p className="regular14_666666">{category.environment_desc}</p>
        </AnimatedSlideInItem>
        <AnimatedSlideInItem by={analysis} offset={0.1}>
          <h2 className="medium15_333333">消费分析</h2>
          <p className="regular14_666666">{category.expense_desc}</p>
        </AnimatedSlideInItem>
      </AnimatedSlideInItem>
    </ContinuedPageFrame>
  )
}

/** Even a small share fills enough of the bar to be seen beside the disc. */
const smallest = 0.1

function CategoryHeader({ viewModel: { report, category, header, bar } }: Props) {
  const isFilled = useObservable(bar)
  const { amount_type_icon, amount_type_name: name, proportion } = category
  const color = categoryColour(report, name)
  return (
    <AnimatedSlideInItem by={header} className={styles.header}>
      <h1 className="medium15_333333">{name}</h1>
      <p className={classes(styles.proportion, 'regular13_666666')}>
        消费占比 <strong className="dinproM17_333333">{shortestDecimal(proportion)}%</strong>
      </p>
      <div className={styles.bar}>
        <RoundProgressBar
          label={name}
          value={isFilled ? Math.max(smallest, proportion / 100) : 0}
          height={16}
          radius="0 8px 8px 0"
          fill={color}
          course={bar}
        />
      </div>
      <span className={styles.disc} style={{ background: color }}>
        <RoundedImage source={amount_type_icon} width={32} radius={16} />
      </span>
    </AnimatedSlideInItem>
  )
}

/** With at least one digit behind the point: "30.0". */
const shortestDecimal = (value: number) => (Number.isInteger(value) ? value.toFixed(1) : String(value))
