import { ThinDivider } from '../../../ui/marks'
import { RoundedImage } from '../../../ui/pictures'
import coins from '../../../ui/pictures/coin-pile.svg'
import type { PlanFact } from '../planSummary'
import styles from './PlanBookCard.module.css'

interface Props {
  title: string
  cover: string
  footer: string
  rows: readonly PlanFact[]
}

/** A plan as a page torn from a notebook. */
export function PlanBookCard({ title, cover, footer, rows }: Props) {
  return (
    <section className={styles.card} aria-label={title}>
      <h2 className={styles.title}>{title}</h2>
      <i className={styles.line} />
      <RoundedImage source={cover} width={263} height={172} radius={8} />
      <dl className={styles.rows}>
        {rows.map(([label, value]) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd>{value}</dd>
            <ThinDivider color="#e1e1e1" />
          </div>
        ))}
      </dl>
      <footer className="regular13_999999">
        <img src={coins} alt="" width={62} height={40} />
        {footer}
      </footer>
    </section>
  )
}
