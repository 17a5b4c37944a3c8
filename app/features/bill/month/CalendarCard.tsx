import type { ComponentProps, CSSProperties, ReactNode } from 'react'
import { formatFlowAmount } from '../../../core/amounts'
import { ShadowCard } from '../../../ui/buttons'
import { SegmentedTabs } from '../../../ui/tabs'
import styles from './CalendarCard.module.css'
import { CalendarGridView } from './CalendarGridView'

interface Props<Scope> {
  /** Of the kind of bills. */
  color: string | undefined
  /** Whose bills may be counted. */
  scopes: readonly Scope[]
  chosenScope: NoInfer<Scope>
  onChooseScope(scope: NoInfer<Scope>): void
  /** Cents, none while they aren't known. */
  figures: readonly (readonly [label: string, cents: number | null])[]
  calendar: ComponentProps<typeof CalendarGridView>
  /** Above all. */
  children?: ReactNode
}

/** A calendar of amounts, below what they come to. */
export function CalendarCard<Scope extends { label: string }>(props: Props<Scope>) {
  const { color, scopes, chosenScope, onChooseScope, figures, calendar, children } = props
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
        <dl className={styles.figures}>
          {figures.map(([label, cents]) => (
            <div key={label}>
              <dt className="regular13_666666">{label}</dt>
              <dd className="dinproM15_333333">{cents === null ? '—' : formatFlowAmount(cents)}</dd>
            </div>
          ))}
        </dl>
      </div>
      <CalendarGridView {...calendar} />
    </ShadowCard>
  )
}
