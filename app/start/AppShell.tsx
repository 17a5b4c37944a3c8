import { DebugEntry } from '../features/debug/DebugEntry'
import { InAppNotificationSlot } from '../features/notice/InAppNotificationSlot'
import { hostPage } from '../host/browser/hostPage'
import { hasExited } from '../host/exitApp'
import { OverlayHost } from '../ui/OverlayHost'
import sleeping from '../ui/pictures/mascot-sleeping.svg'
import { useObservable } from '../ui/useObservable'
import styles from './AppShell.module.css'
import { PageStack } from './PageStack'

export function AppShell() {
  const outside = useObservable(hostPage())
  if (useObservable(hasExited)) return <ClosedScreen />
  return (
    <>
      <PageStack />
      <InAppNotificationSlot />
      <DebugEntry />
      <OverlayHost />
      {outside && <div className={styles.outside}>{outside}</div>}
    </>
  )
}

/** What a phone shows of an app that was left: nothing of it runs any more. */
function ClosedScreen() {
  return (
    <main className={styles.closed}>
      <img src={sleeping} alt="" width={216} height={180} />
      <h1 className="medium17_333333">啾朵口袋已退出</h1>
      <p className="regular14_999999">重新加载页面即可再次打开</p>
    </main>
  )
}
