import { type RefObject, useEffect, useRef, useState } from 'react'
import { formatDate, monthLabelPattern, parseDate } from '../../../../shared/dates'
import { FlowType } from '../../../../shared/records/bill'
import { formatAmountWithWan } from '../../../core/amounts'
import { trackEvent } from '../../../core/analytics'
import { appRouter } from '../../../core/router'
import { classes } from '../../../ui/classes'
import arrow from '../../../ui/icons/arrow-down-small.svg'
import heart from '../../../ui/icons/heart.svg'
import next from '../../../ui/icons/next.svg'
import nobody from '../../../ui/icons/nobody.svg'
import { LoadFailedNotice } from '../../../ui/PictureNotice'
import { PullToRefresh } from '../../../ui/PullToRefresh'
import { ProfileAvatar } from '../../../ui/pictures'
import mascot from '../../../ui/pictures/mascot-head.svg'
import screenshot from '../../../ui/pictures/screenshot-entry.svg'
import { topSafeInset } from '../../../ui/screen'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { useOwnViewModel } from '../../../ui/useOwnViewModel'
import { userService } from '../../account/UserService'
import { confirmDeleteBill } from '../../bill/deleteBill'
import { BillFlowRow } from '../../bill/list/BillFlowRow'
import { DayCards } from '../../bill/list/DayCards'
import { DayFlowHeader } from '../../bill/list/DayFlowHeader'
import { FlowSkeleton } from '../../bill/list/FlowSkeleton'
import { BudgetProgressBar } from '../../budget/BudgetProgressBar'
import { spentOfMonth } from '../../budget/budgetFigures'
import { openButlerEntry } from '../../butler/openButlerEntry'
import { openScreenshotEntry } from '../../capture/openScreenshotEntry'
import { mxim } from '../../chat/MXIM'
import { JournalCheckInTap } from '../../journal/checkIn/JournalCheckInTap'
import { JournalEntrySource } from '../../journal/checkIn/journalCheckInArguments'
import { todayPairDayStatus } from '../../journal/journalStore'
import { runWhenMatched } from '../../match/openPartnerMatch'
import { FeatureCountBadge } from '../entries/FeatureCountBadge'
import type { HomeMainVM } from '../HomeMainVM'
import { openBill, openBudget, openTransactions } from '../openFromHome'
import { BannerCarousel } from './BannerCarousel'
import styles from './ClassicHomePage.module.css'
import { EmptyMonth } from './EmptyMonth'
import { HomeBannersVM } from './HomeBannersVM'

/** The older home page, for those whose profile says so. */
export function ClassicHomePage({ viewModel }: { viewModel: HomeMainVM }) {
  useObservable(viewModel)
  const scroller = useRef<HTMLDivElement>(null)
  const banners = useOwnViewModel(() => new HomeBannersVM())
  const refresh = () =>
    Promise.all([viewModel.reloadHomeMonthAndWidgets({ isAsked: true }), banners.reload()])
  const isMatched = userService().isMatched()
  return (
    <div className={styles.screen}>
      <PullToRefresh
        headerColor="var(--yellow-pale)"
        triggerAt={60 + topSafeInset() / 2}
        scroller={scroller}
        onRefresh={isMatched ? refresh : undefined}
      >
        <header className={styles.header}>
          <DayStatus viewModel={viewModel} />
          <HomeBanners viewModel={banners} scroller={scroller} />
        </header>
        <section className={styles.card} aria-label="本月收支">
          <div className={styles.top}>
            <MonthChip viewModel={viewModel} />
            <AssistantEntry />
          </div>
          <MonthTotals viewModel={viewModel} />
          <BudgetStrip viewModel={viewModel} />
          <Days viewModel={viewModel} scroller={scroller} />
        </section>
      </PullToRefresh>
      {userService().getUserInfo()?.show_ocr && <ScreenshotButton viewModel={viewModel} />}
    </div>
  )
}

/** How the two are today. Their faces lead to the days before. */
function DayStatus({ viewModel }: { viewModel: HomeMainVM }) {
  const users = userService()
  const { desc } = useObservable(viewModel.dayStatus)
  const openJournalsCalendar = () => runWhenMatched(() => appRouter().push('/journals_calendar'))
  return (
    <div className={styles.status}>
      <TapGuard className={styles.pair} aria-label="钱包状态" onTap={openJournalsCalendar}>
        <ProfileAvatar profile={users.getUserInfo()} size={36} borderWidth={2} borderColor="white" />
        <ProfileAvatar
          profile={users.isMatched() ? users.getFriendInfo() : null}
          size={36}
          borderWidth={2}
          borderColor="white"
        >
          <img src={nobody} alt="" width={36} height={36} />
        </ProfileAvatar>
        <img className={styles.heart} src={heart} alt="" width={20} height={20} />
      </TapGuard>
      <JournalCheckInTap
        className={styles.checkIn}
        checkIn={() => ({
          day: new Date(),
          status: todayPairDayStatus().self,
          source: JournalEntrySource.home,
        })}
      >
        <span className={classes(styles.prompt, 'medium15_333333')}>
          {desc || '今天的钱包是什么状态呢？'}
        </span>
      </JournalCheckInTap>
    </div>
  )
}

interface BannersProps {
  viewModel: HomeBannersVM
  scroller: RefObject<HTMLDivElement | null>
}

function HomeBanners({ viewModel, scroller }: BannersProps) {
  const banners = useObservable(viewModel.banners)
  const isPlaying = useIsAtTop(scroller)
  if (banners.length === 0) return null
  return (
    <div className={styles.banners}>
      <BannerCarousel
        banners={banners}
        isPlaying={isPlaying}
        onTap={(banner) => runWhenMatched(() => viewModel.openHomeBanner(banner))}
      />
    </div>
  )
}

function useIsAtTop(scroller: RefObject<HTMLDivElement | null>): boolean {
  const [isAtTop, setAtTop] = useState(true)
  useEffect(() => {
    const list = scroller.current
    const look = () => setAtTop((list?.scrollTop ?? 0) <= 0)
    look()
    list?.addEventListener('scroll', look, { passive: true })
    return () => list?.removeEventListener('scroll', look)
  }, [scroller])
  return isAtTop
}

function MonthChip({ viewModel }: { viewModel: HomeMainVM }) {
  const month = parseDate(useObservable(viewModel.monthLabel) ?? '', monthLabelPattern)
  return (
    <TapGuard
      className={classes(styles.month, 'medium14_444444')}
      onTap={() => runWhenMatched(() => viewModel.pickHomeMonth())}
    >
      {month && formatDate(month, 'yyyy年M月')}
      <img src={arrow} alt="" width={10} height={8} />
    </TapGuard>
  )
}

function AssistantEntry() {
  const unread = useObservable(mxim().unreadCount)
  const open = () => {
    trackEvent('AI_chat_home_ck')
    return openButlerEntry()
  }
  return (
    <TapGuard className={classes(styles.assistant, 'medium13_333333')} onTap={() => runWhenMatched(open)}>
      <img src={mascot} alt="" width={24} height={24} />
      AI记账
      <FeatureCountBadge count={unread} />
    </TapGuard>
  )
}

function MonthTotals({ viewModel }: { viewModel: HomeMainVM }) {
  const { total_expense, total_income, remain } = useObservable(viewModel.monthSummary)
  const isLoaded = useObservable(viewModel.loadState) === 'done'
  const total = (label: string, cents: number, style: string | undefined, type?: FlowType) => (
    <TapGuard
      className={style}
      disabled={!type}
      onTap={() => type && runWhenMatched(() => openTransactions(viewModel, type))}
    >
      <span className="regular13_999999">{label}</span>
      <strong className="figure" data-figure={label}>
        {isLoaded ? formatAmountWithWan(cents) : '—'}
      </strong>
    </TapGuard>
  )
  return (
    <div className={styles.totals}>
      {total('本月支出', total_expense, styles.expense, FlowType.expense)}
      {total('本月收入', total_income, styles.income, FlowType.income)}
      {total('本月结余', remain, styles.remain)}
    </div>
  )
}

function BudgetStrip({ viewModel }: { viewModel: HomeMainVM }) {
  const month = useObservable(viewModel.monthSummary)
  const { expense_target } = month
  const spent = spentOfMonth(month)
  const left = expense_target - spent
  return (
    <TapGuard
      className={classes(styles.budget, 'medium14_333333')}
      onTap={() => runWhenMatched(() => openBudget(viewModel))}
    >
      {expense_target === 0 ? (
        '去设置预算'
      ) : (
        <>
          <span>
            {left < 0 ? '月预算超支' : '月剩余预算'}
            <strong className="figure">{formatAmountWithWan(Math.abs(left))}</strong>
            <img src={next} alt="" width={12} height={12} />
          </span>
          <BudgetProgressBar spent={spent} target={expense_target} height={12} />
        </>
      )}
    </TapGuard>
  )
}

interface DaysProps {
  viewModel: HomeMainVM
  scroller: RefObject<HTMLDivElement | null>
}

function Days({ viewModel, scroller }: DaysProps) {
  const { list } = useObservable(viewModel.monthSummary)
  const loadState = useObservable(viewModel.loadState)
  const config = useObservable(viewModel.config)
  if (loadState === 'loading') return <FlowSkeleton />
  if (loadState === 'error')
    return <LoadFailedNotice onRetry={() => viewModel.reloadHomeMonth({ isAsked: true })} />
  if (!list?.length) return <EmptyMonth />
  return (
    <div className={styles.days}>
      <DayCards
        days={list}
        scroller={scroller}
        header={(day) => <DayFlowHeader day={day} />}
        row={(bill, day, isLast) => (
          <BillFlowRow
            bill={bill}
            config={config}
            isLast={isLast}
            onTap={() => openBill(bill, day.date)}
            onDelete={() => confirmDeleteBill(bill)}
          />
        )}
      />
    </div>
  )
}

function ScreenshotButton({ viewModel }: { viewModel: HomeMainVM }) {
  // The invitation has its close button there.
  const isInvited = useObservable(viewModel.matchScope.showMatchCard)
  const isHigher = isInvited || !userService().isMatched()
  const open = () => {
    trackEvent('manage_screenshot_home_ck')
    return openScreenshotEntry('首页右下角图标')
  }
  return (
    <TapGuard
      className={styles.screenshot}
      style={{ bottom: isHigher ? 110 : 20 }}
      aria-label="截图记账"
      onTap={open}
    >
      <img src={screenshot} alt="" width={60} height={60} />
    </TapGuard>
  )
}
