import arrow from './icons/arrow-down-small.svg'
import styles from './PeriodTitle.module.css'
import { TapGuard } from './TapGuard'

/** The title of a page that shows one month or year: a tap chooses another. */
export function PeriodTitle({
  text,
  textStyle = 'medium14_333333',
  onTap,
}: {
  text: string
  /** The name of a text style. */
  textStyle?: string
  onTap(): unknown
}) {
  return (
    <h1>
      <TapGuard className={`${styles.period} ${textStyle}`} onTap={onTap}>
        {text}
        <img src={arrow} alt="" width={10} height={8} />
      </TapGuard>
    </h1>
  )
}
