import { type CSSProperties, type RefObject, useRef, useState } from 'react'
import { BelongType, type DailyFlowGroupModel } from '../../../shared/records/bill'
import { trackEvent } from '../../core/analytics'
import { appRouter } from '../../core/router'
import { PrimaryButton } from '../../ui/buttons'
import { classes } from '../../ui/classes'
import { Emoji } from '../../ui/Emoji'
import billList from '../../ui/icons/bill-list.svg'
import { LoadFailedNotice } from '../../ui/PictureNotice'
import { PullToRefresh } from '../../ui/PullToRefresh'
import emptyMonth from '../../ui/pictures/empty-month.svg'
import partnerInvite from '../../ui/pictures/partner-invite.svg'
import partnerMissing from '../../ui/pictures/partner-missing.svg'
import { topSafeInset } from '../../ui/screen'
import { TapGuard } from '../../ui/TapGuard'
import { SegmentedTabs } from '../../ui/tabs'
import { useObservable } from '../../ui/useObservable'
import { userService } from '../account/UserService'
import { confirmDeleteBill } from '../bill/deleteBill'
import { BillFlowRow } from '../bill/list/BillFlowRow'
import { DayCards } from '../bill/list/DayCards'
import { DayFlowHeader } from '../bill/list/DayFlowHeader'
import { FlowSkeleton } from '../bill/list/FlowSkeleton'
import { filterDayGroupsByBelong } from '../bill/list/filterDayGroupsByBelong'
import { openPartnerMatch } from '../match/openPartnerMatch'
import { hasNoticeTo, newestNotices } from '../notice/notificationStore'
import { MatchCardBelowBills } from './bottomCards/HomeMatchScope'
import { HomeFeatureGrid } from './entries/HomeFeatureGrid'
import type { HomeMainVM } from './HomeMainVM'
import { HomeMonthSection } from './HomeMonthSection'
import styles from './HomePage.module.css'
import { openBill, pickEmojiFor } from './openFromHome'
import { trackHomeClick } from './trackHomeClick'

export function HomePage({ viewModel }: { viewModel: HomeMainVM }) {
  useObservable(viewModel)
  const scroller = useRef<HTMLDivElement>(null)
  const isMatched = userService().isMatched()
  const lockScrolling = (isLocked: boolean) => {
    if (scroller.current) scroller.current.style.overflowY = isLocked ? 'hidden' : ''
  }
  return (
    <PullToRefresh
      headerColor="var(--yellow)"
      triggerAt={60 + topSafeInset() / 2}
      scroller={scroller}
      onRefresh={isMatched ? () => viewModel.reloadHomeMonthAndWidgets({ isAsked: true }) : undefined}
    >
      <div className={styles.page}>
        <HomeMonthSection viewModel={viewModel} onAnimating={lockScrolling} />
        <HomeFeatureGrid viewModel={viewModel.entries} />
        <HomeFlowHeader viewModel={viewModel} />
        <HomeFlowPages viewModel={viewModel} scroller={scroller} />
        <MatchCardBelowBills viewModel={viewModel} />
      </div>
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

/** Another owner's bills come in from the side on which the tab lies. */
function HomeFlowPages(props: ListProps) {
  const chosen = useObservable(props.viewModel.overviewBelongType)
  const [shown, setShown] = useState({ chosen, way: 0 })
  const way = Math.sign(chosen.position - shown.chosen.position)
  if (way !== 0) setShown({ chosen, way })
  return (
    <div key={chosen.name} className={styles.flows} style={{ '--way': shown.way } as CSSProperties}>
      <HomeFlowList {...props} />
    </div>
  )
}

function HomeFlowList({ viewModel, scroller }: ListProps) {
  const chosen = useObservable(viewModel.overviewBelongType)
  const month = useObservable(viewModel.monthSummary)
  const loadState = useObservable(viewModel.loadState)
  const days = filterDayGroupsByBelong(month.list ?? [], chosen)

  if (loadState === 'loading') {
    return (
      <div className={styles.days}>
        <FlowSkeleton />
      </div>
    )
  }
  if (loadState === 'error') {
    return (
      <div className={styles.notice}>
        <LoadFailedNotice onRetry={() => viewModel.reloadHomeMonth({ isAsked: true })} />
      </div>
    )
  }
  if (days.length > 0) return <HomeFlowDayList days={days} viewModel={viewModel} scroller={scroller} />
  return (
    <div className={styles.notice}>
      <NoBills chosen={chosen} viewModel={viewModel} />
    </div>
  )
}

function NoBills({ chosen, viewModel }: { chosen: BelongType; viewModel: HomeMainVM }) {
  const users = userService()
  const isInvited = useObservable(viewModel.matchScope.showMatchCard)
  const hasEarlierBills = hasNoticeTo(useObservable(newestNotices()), '/history')
  const match = (from: string) => <PrimaryButton onTap={() => openPartnerMatch(from)}>匹配搭子</PrimaryButton>
  if (viewModel.isMonthEmpty) {
    return (
      <div className={classes(styles.empty, isInvited && styles.aboveCard, 'regular13_999999')}>
        {hasEarlierBills ? (
          <TapGuard onTap={() => appRouter().push('/history')}>
            本月还没有账单，<span className="medium14_E8BC1B">找回之前的账单</span>
          </TapGuard>
        ) : (
          '本月还没有账单哦~'
        )}
      </div>
    )
  }
  if (users.isPartnerVirtual() && (chosen === BelongType.other || chosen === BelongType.match)) {
    return (
      <div className={styles.nobody}>
        <img src={partnerInvite} alt="" height={118} />
        <p className="medium13_999999">
          <span>
            <Emoji emoji="🔆" size={15} />
            邀请搭子
          </span>
          <span>
            <Emoji emoji="👀" size={15} />
            让Ta监督我记账
          </span>
        </p>
        {match('首页流水匹配搭子提示')}
      </div>
    )
  }
  if (chosen === BelongType.other && !users.hasRealPartner()) {
    return (
      <div className={styles.nobody}>
        <img src={partnerMissing} alt="" width={116} />
        {match('首页对方流水空状态')}
      </div>
    )
  }
  return (
    <div className={styles.nothing}>
      <img src={emptyMonth} alt="" height={118} />
      <p className="regular15_999999">本月还没有账单哦~</p>
    </div>
  )
}

/** Between the last bill of a day and the field for its comment. */
const gapBelowDay = 6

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
            onTap={() => openBill(bill, day.date)}
            onDelete={canDelete ? () => confirmDeleteBill(bill) : undefined}
            talk={{
              onHold: (row) => pickEmojiFor(bill, row),
              onCommentTap: (row) =>
                viewModel.openFlowCommentInput(bill, row, scroller.current, isLast ? gapBelowDay : 0),
              onReactionChanged: () => viewModel.reloadMonthSummaryOnly(),
            }}
          />
        )}
      />
    </div>
  )
}
