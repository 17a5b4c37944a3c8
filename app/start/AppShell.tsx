import { type ReactNode, useEffect, useState } from 'react'
import { DebugEntry } from '../features/debug/DebugEntry'
import { InAppNotificationSlot } from '../features/notice/InAppNotificationSlot'
import { shownAd } from '../host/browser/ads/adSdk'
import { hostPage } from '../host/browser/hostPage'
import { background } from '../host/browser/lifecycle'
import { PushBanners } from '../host/browser/PushBanners'
import { hasExited } from '../host/exitApp'
import { PrimaryButton } from '../ui/buttons'
import { OverlayHost } from '../ui/OverlayHost'
import sleeping from '../ui/pictures/mascot-sleeping.svg'
import { TouchVeil } from '../ui/TouchVeil'
import { useObservable } from '../ui/useObservable'
import styles from './AppShell.module.css'
import { PageStack } from './PageStack'
import { RecognitionProgressLayer } from './RecognitionProgressLayer'

export function AppShell() {
  const outside = useObservable(hostPage())
  const ad = useObservable(shownAd())
  const isAway = useObservable(background)
  if (useObservable(hasExited)) {
    return (
      <>
        {outside ?? <ClosedScreen />}
        <PushBanners />
      </>
    )
  }
  return (
    <>
      <PageStack />
      <RecognitionProgressLayer />
      <InAppNotificationSlot />
      <DebugEntry />
      <OverlayHost />
      {outside && (
        <div className={styles.outside}>
          {outside}
          <TouchVeil />
        </div>
      )}
      {ad ? <div className={styles.outside}>{ad}</div> : <TouchVeil />}
      {isAway && <div className={styles.away}>应用在后台</div>}
      <PushBanners />
    </>
  )
}

/** Nothing runs any more of an app that was left: the phone shows its home screen, or this when that can't be had. */
function ClosedScreen() {
  const [homeScreen, setHomeScreen] = useState<ReactNode>(null)
  useEffect(() => {
    const show = async () => {
      const { HomeScreenPage } = await import('../host/browser/homeScreen/HomeScreenPage')
      setHomeScreen(<HomeScreenPage />)
    }
    show().catch(() => {})
  }, [])
  if (homeScreen) return homeScreen
  return (
    <main className={styles.closed}>
      <img src={sleeping} alt="" width={216} height={180} />
      <h1 className="medium17_333333">啾朵口袋已退出</h1>
      <PrimaryButton className={styles.reopen} onTap={() => location.reload()}>
        重新打开
      </PrimaryButton>
    </main>
  )
}
