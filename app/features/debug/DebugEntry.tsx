import { useEffect, useRef, useState } from 'react'
import { isDebugEnabled } from '../../core/manifest'
import { appRouter } from '../../core/router'
import { isPrivacyAgreed } from '../../host/PrivacyInitCoordinator'
import { classes } from '../../ui/classes'
import bug from '../../ui/icons/bug-white.svg'
import fold from '../../ui/icons/fold-white.svg'
import { useObservable } from '../../ui/useObservable'
import styles from './DebugEntry.module.css'
import { placeBesideControls } from './placeBesideControls'
import { useMovable } from './useMovable'

/** The developers' way to every page. Before the first page nobody knows whether this is a build for them. */
export function DebugEntry() {
  const isStarted = useObservable(appRouter()).length > 0
  return isStarted && isDebugEnabled() && <DebugPill isSeen={isPrivacyAgreed()} />
}

/** ms after which a new page has its words in place. */
const pageSettles = 1000

/** It lies at the right edge, makes way for buttons, and can be moved. A tap opens the page, a long press hides it. */
function DebugPill({ isSeen }: { isSeen: boolean }) {
  const [isCollapsed, setCollapsed] = useState(true)
  const [isVisible, setVisible] = useState(true)
  const { offset, listeners } = useMovable(() => setVisible((visible) => !visible))
  const entry = useRef<HTMLElement>(null)
  const [way, setWay] = useState(0)
  const pages = useObservable(appRouter())
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page has its buttons elsewhere.
  useEffect(() => {
    const look = () => setWay((now) => (entry.current ? placeBesideControls(entry.current, now) : now))
    const timer = setTimeout(look, pageSettles)
    return () => clearTimeout(timer)
  }, [pages])
  const open = () => {
    setCollapsed(true)
    void appRouter().push('/debug')
  }
  return (
    <div className={styles.screen}>
      <aside
        ref={entry}
        className={classes(styles.entry, isCollapsed && styles.collapsed, isSeen && styles.seen)}
        style={{
          top: `calc(50% + ${way}px)`,
          translate: `${offset.x}px ${offset.y}px`,
          opacity: isVisible ? 1 : 0,
        }}
        {...listeners}
      >
        <button type="button" aria-label="调试入口" onClick={() => setCollapsed(!isCollapsed)}>
          <img src={isCollapsed ? bug : fold} alt="" width={24} height={24} draggable={false} />
        </button>
        <button type="button" className={styles.label} tabIndex={isCollapsed ? -1 : 0} onClick={open}>
          调试页面
        </button>
      </aside>
    </div>
  )
}
