import {
  type ComponentProps,
  type CSSProperties,
  type ReactNode,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { amountText, formatFlowAmount } from '../../../core/amounts'
import { ShadowCard } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import { pointsOf } from '../../../ui/screen'
import { SegmentedTabs } from '../../../ui/tabs'
import { ruler } from '../list/BillTitle'
import styles from './CalendarCard.module.css'
import { CalendarGridView } from './CalendarGridView'

/** Cents, none while they aren't known. */
type Figures = readonly (readonly [label: string, cents: number | null])[]

interface Props<Scope> {
  /** Of the kind of bills. */
  color: string | undefined
  /** Whose bills may be counted. */
  scopes: readonly Scope[]
  chosenScope: NoInfer<Scope>
  onChooseScope(scope: NoInfer<Scope>): void
  figures: Figures
  /** Large amounts are written in full where each has a line of its own. */
  hasFullAmounts?: boolean
  calendar: ComponentProps<typeof CalendarGridView>
  /** Above all. */
  children?: ReactNode
}

/** A calendar of amounts, below what they come to. */
export function CalendarCard<Scope extends { label: string }>(props: Props<Scope>) {
  const { color, scopes, chosenScope, onChooseScope, figures, hasFullAmounts, calendar, children } = props
  return (
    <ShadowCard className={styles.card}>
      {children}
      <div style={{ '--color': color } as CSSProperties}>
        <SegmentedTabs<Scope>
          className={styles.owners}
          tabs={scopes}
          chosen={chosenScope}
          onChoose={onChooseScope}
        />
        <CalendarSummary figures={figures} hasFullAmounts={hasFullAmounts} />
      </div>
      <CalendarGridView {...calendar} />
    </ShadowCard>
  )
}

/** What the dots and the gaps of a line take. */
const besideTexts = 72

/** The figures stand in one line. Where they don't fit, each has its own. */
function CalendarSummary({
  figures,
  hasFullAmounts = false,
}: Pick<Props<never>, 'figures' | 'hasFullAmounts'>) {
  const place = useRef<HTMLDListElement>(null)
  const [isStacked, setStacked] = useState(false)
  useLayoutEffect(() => {
    const context = ruler()
    if (!place.current || !context) return
    const widthOf = (part: Element | null, texts: string[]) => {
      if (part) context.font = getComputedStyle(part).font
      return context.measureText(texts.join('')).width
    }
    const labels = figures.map(([label]) => label)
    const amounts = figures.map(([, cents]) => formatFlowAmount(cents ?? 0))
    const taken =
      widthOf(place.current.querySelector('dt'), labels) + widthOf(place.current.querySelector('dd'), amounts)
    const width = pointsOf(place.current.getBoundingClientRect().width)
    setStacked(taken > width - besideTexts)
  }, [figures])
  const textOf = isStacked && hasFullAmounts ? amountText : formatFlowAmount
  return (
    <dl ref={place} className={classes(styles.figures, isStacked && styles.stacked)}>
      {figures.map(([label, cents]) => (
        <div key={label}>
          <dt className="medium14_666666">{label}</dt>
          <dd className="dinproM14_333333">{cents === null ? '—' : textOf(cents)}</dd>
        </div>
      ))}
    </dl>
  )
}
