import { trackEvent } from '../../core/analytics'
import { appRouter } from '../../core/router'
import bell from '../../ui/icons/bell.svg'
import calendar from '../../ui/icons/calendar.svg'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import { runWhenMatched } from '../match/openPartnerMatch'
import { unreadNoticeCount } from '../notice/notificationStore'
import { FeatureCountBadge } from './entries/FeatureCountBadge'
import styles from './HomeHeaderIcons.module.css'
import type { HomeMainVM } from './HomeMainVM'
import { openCalendar } from './openFromHome'
import { trackHomeClick } from './trackHomeClick'

function openNotices(): Promise<void> {
  trackEvent('homepage_notice_ck')
  trackHomeClick('通知')
  return appRouter().push('/home/notification')
}

/** The way to the month day by day, and to what the partner has said. */
export function HomeHeaderIcons({ viewModel }: { viewModel: HomeMainVM }) {
  const unread = useObservable(unreadNoticeCount())
  const isCounting = useObservable(viewModel.entries.showUnreadBadge)
  return (
    <div className={styles.icons}>
      <TapGuard aria-label="日历" onTap={() => runWhenMatched(() => openCalendar(viewModel))}>
        <img src={calendar} alt="" width={24} height={24} />
      </TapGuard>
      <TapGuard
        aria-label="通知"
        aria-description={isCounting && unread > 0 ? `${unread} 条未读` : undefined}
        // They also tell of a partnership's end.
        onTap={() => (unread > 0 ? openNotices() : runWhenMatched(openNotices))}
      >
        <img src={bell} alt="" width={24} height={24} />
        {isCounting && <FeatureCountBadge count={unread} className={styles.unread} />}
      </TapGuard>
    </div>
  )
}
