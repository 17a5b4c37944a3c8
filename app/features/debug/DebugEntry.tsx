import { useState } from 'react'
import { isDebugEnabled } from '../../core/manifest'
import { appRouter } from '../../core/router'
import { isPrivacyAgreed } from '../../host/PrivacyInitCoordinator'
import { classes } from '../../ui/classes'
import bug from '../../ui/icons/bug-white.svg'
import fold from '../../ui/icons/fold-white.svg'
import { useObservable } from '../../ui/useObservable'
import styles from './DebugEntry.module.css'
import { useMovable } from './useMovable'

/** The developers' way to every page. Before the first page nobody knows whether this is a build for them. */
export function DebugEntry() {
  const isStarted = useObservable(appRouter()).length > 0
  return isStarted && isDebugEnabled() && <DebugPill isSeen={isPrivacyAgreed()} />
}

/** It lies at the right edge and can be moved. A tap opens the page, a long press hides or shows the pill. */
function DebugPill({ isSeen }: { isSeen: boolean }) {
  const [isCollapsed, setCollapsed] = useState(true)
  const [isVisible, setVisible] = useState(true)
  const { offset, listeners } = useMovable(() => setVisible((visible) => !visible))
  const open = () => {
    setCollapsed(true)
    void appRouter().push('/debug')
  }
  return (
    <div className={styles.screen}>
      <aside
        className={classes(styles.entry, isCollapsed && styles.collapsed, isSeen && styles.seen)}
        style={{ translate: `${offset.x}px ${offset.y}px`, opacity: isVisible ? 1 : 0 }}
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
