import { type PointerEvent, useRef, useState } from 'react'
import { isDebugEnabled } from '../../core/manifest'
import { appRouter } from '../../core/router'
import { isPrivacyAgreed } from '../../host/PrivacyInitCoordinator'
import { classes } from '../../ui/classes'
import bug from '../../ui/icons/bug-white.svg'
import { pointsOf } from '../../ui/screen'
import { useObservable } from '../../ui/useObservable'
import styles from './DebugEntry.module.css'

const dragStart = 8
const longPress = 500

interface Press {
  x: number
  y: number
  timer: ReturnType<typeof setTimeout>
}

/** The developers' way to every page. Before the first page nobody knows whether this is a build for them. */
export function DebugEntry() {
  const isStarted = useObservable(appRouter()).length > 0
  return isStarted && isDebugEnabled() && <DebugPill isSeen={isPrivacyAgreed()} />
}

/** It lies at the right edge and can be moved. A tap opens the page, a long press hides or shows the pill. */
function DebugPill({ isSeen }: { isSeen: boolean }) {
  const [isCollapsed, setCollapsed] = useState(true)
  const [isVisible, setVisible] = useState(true)
  const [offset, setOffset] = useState({ x: 0, y: 0 })
  const press = useRef<Press | null>(null)
  const wasTap = useRef(true)

  const start = ({ clientX: x, clientY: y }: PointerEvent) => {
    wasTap.current = true
    const timer = setTimeout(() => {
      wasTap.current = false
      setVisible((visible) => !visible)
    }, longPress)
    press.current = { x, y, timer }
  }
  const move = (event: PointerEvent<HTMLElement>) => {
    const from = press.current
    if (!from) return
    const [x, y] = [pointsOf(event.clientX - from.x), pointsOf(event.clientY - from.y)]
    if (wasTap.current && Math.hypot(x, y) < dragStart) return
    wasTap.current = false
    clearTimeout(from.timer)
    event.currentTarget.setPointerCapture(event.pointerId)
    press.current = { ...from, x: event.clientX, y: event.clientY }
    setOffset((old) => ({ x: old.x + x, y: old.y + y }))
  }
  const end = () => {
    clearTimeout(press.current?.timer)
    press.current = null
  }
  const open = () => {
    setCollapsed(true)
    void appRouter().push('/debug')
  }
  return (
    <div className={styles.screen}>
      <aside
        className={classes(styles.entry, isCollapsed && styles.collapsed, isSeen && styles.seen)}
        style={{ translate: `${offset.x}px ${offset.y}px`, opacity: isVisible ? 1 : 0 }}
        onPointerDown={start}
        onPointerMove={move}
        onPointerUp={end}
        onPointerCancel={end}
        onClickCapture={(event) => !wasTap.current && event.stopPropagation()}
      >
        <button type="button" aria-label="调试入口" onClick={() => setCollapsed(!isCollapsed)}>
          <img src={bug} alt="" width={24} height={24} draggable={false} />
        </button>
        <button type="button" className={styles.label} tabIndex={isCollapsed ? -1 : 0} onClick={open}>
          调试页面
        </button>
      </aside>
    </div>
  )
}
