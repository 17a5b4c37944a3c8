import { type RefObject, useRef } from 'react'
import { BelongType, type DailyFlowGroupModel } from '../../../shared/records/bill'
import { trackEvent } from '../../core/analytics'
import { PrimaryButton, ShadowCard } from '../../ui/buttons'
import { classes } from '../../ui/classes'
import billList from '../../ui/icons/bill-list.svg'
import { LoadFailedNotice, PictureNotice } from '../../ui/PictureNotice'
import { PullToRefresh } from '../../ui/PullToRefresh'
import emptyMonth from '../../ui/pictures/empty-month.svg'
import partnerInvite from '../../ui/pictures/partner-invite.svg'
import partnerMissing from '../../ui/pictures/partner-missing.svg'
import { SegmentedTabs } from '../../ui/tabs'
import { useObservable } from '../../ui/useObservable'
import { userService } from '../account/UserService'
import { BillFlowRow } from '../bill/list/BillFlowRow'
import { DayCards } from '../bill/list/DayCards'
import { DayFlowHeader } from '../bill/list/DayFlowHeader'
import { openPartnerMatch } from '../match/openPartnerMatch'
import type { HomeMainVM } from './HomeMainVM'
import { HomeMonthSection } from './HomeMonthSection'
import styles from './HomePage.module.css'
import { filterDayGroupsByBelong } from './monthFigures'
import { trackHomeClick } from './trackHomeClick'

export function HomePage({ viewModel }: { viewModel: HomeMainVM }) {
  useObservable(viewModel)
  const scroller = useRef<HTMLDivElement>(null)
  const isMatched = userService().isMatched()
  return (
    <PullToRefresh
      headerColor="var(--yellow)"
      scroller={scroller}
      onRefresh={isMatched ? () => viewModel.reloadHomeMonth() : undefined}
    >
      <HomeMonthSection viewModel={viewModel} />
      <HomeFlowHeader viewModel={viewModel} />
      <HomeFlowList viewModel={viewModel} scroller={scroller} />
    </PullToRefresh>
  )
}

function HomeFlowHeader({ viewModel }: { viewModel: HomeMainVM }) {
  const chosen = useObservable(viewModel.overviewBelongType)
  const choose = (type: BelongType) => {
    trackHomeClick(type.label)
    trackEvent('homepage_user_ck')
    viewModel.overviewBelongType.value = type
  }
  return (
    <header
      className={styles.header}
      style={{ opacity: viewModel.isMonthEmpty ? 0 : 1 }}
      inert={viewModel.isMonthEmpty}
    >
      <img src={billList} alt="" width={20} height={20} />
      <h2 className="medium14_333333">本月账单</h2>
      <SegmentedTabs className={styles.tabs} tabs={BelongType.members} chosen={chosen} onChoose={choose} />
    </header>
  )
}

interface ListProps {
  viewModel: HomeMainVM
  scroller: RefObject<HTMLDivElement | null>
}

function HomeFlowList({ viewModel, scroller }: ListProps) {
  const chosen = useObservable(viewModel.overviewBelongType)
  const month = useObservable(viewModel.monthSummary)
  const loadState = useObservable(viewModel.loadState)
  const users = userService()
  const people = { userId: users.currentUserId(), partnerId: users.getFriendInfo()?.id ?? null }
  const days = filterDayGroupsByBelong(month.list ?? [], chosen, people)

  if (loadState === 'loading') return <HomeFlowSkeleton />
  if (loadState === 'error') {
    return <LoadFailedNotice onRetry={() => viewModel.reloadHomeMonth()} />
  }
  if (days.length > 0)
    return <HomeFlowDayList key={chosen.name} days={days} viewModel={viewModel} scroller={scroller} />
  const match = (from: string) => <PrimaryButton onTap={() => openPartnerMatch(from)}>匹配搭子</PrimaryButton>
  if (users.isPartnerVirtual() && (chosen === BelongType.other || chosen === BelongType.match)) {
    return (
      <PictureNotice picture={partnerInvite} text={'🔆邀请搭子\n👀让Ta监督我记账'}>
        {match('首页流水匹配搭子提示')}
      </PictureNotice>
    )
  }
  if (!users.isMatched() || (chosen === BelongType.other && !users.hasRealPartner())) {
    return (
      <PictureNotice picture={partnerMissing} text="匹配搭子后，就能一起记账啦">
        {match('首页对方流水空状态')}
      </PictureNotice>
    )
  }
  return <PictureNotice picture={emptyMonth} text="本月还没有账单哦~" />
}

function HomeFlowDayList({ days, viewModel, scroller }: ListProps & { days: DailyFlowGroupModel[] }) {
  const config = useObservable(viewModel.config)
  const canDelete = userService().isMatched()
  return (
    <div className={styles.days}>
      <DayCards
        days={days}
        scroller={scroller}
        header={(day) => <DayFlowHeader day={day} isHome />}
        row={(bill, day, isLast) => (
          <BillFlowRow
            bill={bill}
            config={config}
            isLast={isLast}
            onTap={() => viewModel.openBill(bill, day.date)}
            onDelete={canDelete ? () => viewModel.deleteBill(bill) : undefined}
            talk={{
              onHold: (row) => viewModel.pickEmojiFor(bill, row),
              onCommentTap: (row) => viewModel.openFlowCommentInput(bill, row, scroller.current),
              onReactionChanged: () => viewModel.reloadHomeMonth(),
            }}
          />
        )}
      />
    </div>
  )
}

/** Keeps the place of the first bills while the month is on its way. */
function HomeFlowSkeleton() {
  return (
    <div className={classes(styles.days, styles.skeleton)} aria-busy="true">
      <ShadowCard className={styles.card} />
    </div>
  )
}
