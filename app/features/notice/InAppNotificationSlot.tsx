import { type PointerEvent, useEffect, useRef, useState } from 'react'
import { ValueNotifier } from '../../core/Observable'
import { single } from '../../core/single'
import { appLifecycleObserver } from '../../host/AppLifecycleObserver'
import { classes } from '../../ui/classes'
import { TapGuard } from '../../ui/TapGuard'
import { takeTouch } from '../../ui/takeTouch'
import { useObservable } from '../../ui/useObservable'
import styles from './InAppNotificationSlot.module.css'
import { type PartnerMessage, PartnerMessageCard } from './PartnerMessageCard'

const taskName = 'in_app_not_container_state'
const current = single(() => new ValueNotifier<PartnerMessage | null>(null))

/** A short message at the top of the screen. One that comes while the app is away shows on its return. */
export function showPartnerMessage(message: PartnerMessage): void {
  appLifecycleObserver().schedule(taskName, () => {
    current().value = message
  })
}

const cancelSchedule = () => appLifecycleObserver().cancelSchedule(taskName)

function close(): void {
  cancelSchedule()
  current().value = null
}

/** Above every page. While it is closed, nothing of it is in the way. */
export function InAppNotificationSlot() {
  const message = useObservable(current())
  // The card keeps its text while it slides away.
  const [last, setLast] = useState(message)
  if (message && message !== last) setLast(message)

  useEffect(() => cancelSchedule, [])
  const start = useRef(0)
  const press = (event: PointerEvent) => {
    start.current = event.clientY
  }
  const release = (event: PointerEvent) => {
    if (event.clientY >= start.current) return
    takeTouch()
    close()
  }
  return (
    <div
      className={classes(styles.slot, message && styles.open)}
      inert={!message}
      role="status"
      onPointerDown={press}
      onPointerUp={release}
    >
      <div className={styles.card}>
        {last && (
          <TapGuard onTap={close}>
            <PartnerMessageCard message={last} />
          </TapGuard>
        )}
      </div>
    </div>
  )
}
