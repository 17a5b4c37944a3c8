import { type PointerEvent, useRef, useState } from 'react'
import type { PlanInfoModel } from '../../../shared/records/budget'
import { amountText } from '../../core/amounts'
import { classes } from '../../ui/classes'
import arrow from '../../ui/icons/next.svg'
import { showOverlay } from '../../ui/overlay'
import { pointsOf } from '../../ui/screen'
import { takeTouch } from '../../ui/takeTouch'
import styles from './SavingSchedulePanel.module.css'

interface Props {
  items: readonly PlanInfoModel[]
  /** The time in which that much has to be put aside: "12月". */
  periodWord: string
}

export function showSavingPlanListSheet(props: Props): Promise<void> {
  return showOverlay<void>(<SavingSchedulePanel {...props} />, {
    align: 'bottom',
    maskColor: 'rgb(0 0 0 / 50%)',
  })
}

/** How far a finger moves before the panel follows. */
const reach = 12

/** What each savings plan of the two needs. It is made taller by a tap on its handle, or by pulling that up. */
function SavingSchedulePanel({ items, periodWord }: Props) {
  const [isTall, setTall] = useState(false)
  const start = useRef<number | null>(null)
  const press = ({ currentTarget, pointerId, clientY }: PointerEvent) => {
    currentTarget.setPointerCapture(pointerId)
    start.current = clientY
  }
  const pull = ({ clientY }: PointerEvent) => {
    const way = pointsOf(clientY - (start.current ?? clientY))
    if (Math.abs(way) < reach) return
    start.current = null
    takeTouch()
    setTall(way < 0)
  }
  return (
    <section className={classes(styles.panel, isTall && styles.tall)}>
      <button
        type="button"
        className={styles.handle}
        aria-label={isTall ? '收起' : '展开'}
        onClick={() => setTall(!isTall)}
        onPointerDown={press}
        onPointerMove={pull}
      >
        <img src={arrow} alt="" width={16} height={16} />
      </button>
      <h2 className="medium17_333333">我们的存钱规划</h2>
      <ul>
        {items.map(({ name, target }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two plans may have one name, and the list stays as it is
          <li key={index}>
            <div>
              <p className="medium14_333333">{name}</p>
              <p className="regular13_999999">{periodWord}需存入</p>
            </div>
            <strong className="dinproM15_333333">{amountText(target)}</strong>
          </li>
        ))}
      </ul>
    </section>
  )
}
