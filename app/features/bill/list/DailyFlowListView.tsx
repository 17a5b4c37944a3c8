import { type CSSProperties, type ReactNode, type RefObject, useRef } from 'react'
import { formatDate, isToday, parseLocalDateTime, weekdayLabel } from '../../../../shared/dates'
import type { BillFlowModel, BillFlowRequest, DailyFlowGroupModel } from '../../../../shared/records/bill'
import type { AppTypesConfig } from '../../../../shared/records/category'
import { classes } from '../../../ui/classes'
import arrow from '../../../ui/icons/arrow-down-small.svg'
import { PullToRefresh } from '../../../ui/PullToRefresh'
import { TapGuard } from '../../../ui/TapGuard'
import { useAppTypesConfig } from '../../category/categoryConfig'
import { openBillDetail } from '../detail/openBillDetail'
import { BillFlowRow } from './BillFlowRow'
import type { SubtitleMode } from './billRowTexts'
import styles from './DailyFlowListView.module.css'
import { DayCards } from './DayCards'

interface Props {
  days: readonly DailyFlowGroupModel[]
  /** Where people open a bill from. */
  source: string
  /** Scroll with the cards, above and below them. */
  header?: ReactNode
  footer?: ReactNode
  scroller?: RefObject<HTMLDivElement | null>
  /** The end of the list came near, and there is more. */
  onEndReached?: (() => Promise<unknown>) | undefined
  /** So many points before it. */
  loadsAhead?: number

  gapAbove?: boolean
  gapBelow?: boolean
  hasBoxes?: boolean
  /** Titles of bills may take two lines. */
  hasLongTitles?: boolean
  /** At the head of every card, in place of its date. */
  dayHeader?: ReactNode
  dayTitle?(day: DailyFlowGroupModel): string
  /** At the right end of the date. */
  dayHeaderTrailing?(day: DailyFlowGroupModel): ReactNode
  markerColor?: string
  /** In the card of a day without bills. */
  emptyDayView?: ReactNode
  /** Shows a button for it below the bills of each day. */
  onLoadMore?: (() => unknown) | undefined

  /** Without it a tap selects a bill, if that is possible, and opens none. */
  rowTapEnabled?: boolean
  rowSubtitle?: SubtitleMode
  /** Whether amounts tell that money came or went. */
  hasSigns?: boolean
  /** In place of opening the bill. */
  onBillTap?: ((bill: BillFlowModel) => unknown) | undefined
  selection?: RowSelection | undefined
  /** Offers the editor for each bill, and is given what it changed. */
  onBillEdited?: ((bill: BillFlowRequest) => void) | undefined
}

interface RowSelection {
  isSelected(bill: BillFlowModel): boolean
  onChange(bill: BillFlowModel, isSelected: boolean): void
}

/** Bills day by day, a card for each day. Fills the room it is given and scrolls there. */
export function DailyFlowListView(props: Props) {
  const {
    days,
    header,
    footer,
    onEndReached,
    loadsAhead,
    gapAbove = false,
    gapBelow = false,
    hasBoxes,
    hasLongTitles,
  } = props
  const { dayHeader, emptyDayView = <EmptyDay />, onLoadMore } = props
  const own = useRef<HTMLDivElement>(null)
  const scroller = props.scroller ?? own
  const config = useAppTypesConfig()
  const gaps = {
    '--gap-above': gapAbove ? 'var(--list-gap, 16px)' : '0px',
    '--gap-below': gapBelow ? '16px' : '0px',
  }
  const more = onLoadMore && <LoadMoreButton onTap={onLoadMore} />
  return (
    <PullToRefresh
      onRefresh={undefined}
      onLoadMore={onEndReached}
      loadsAhead={loadsAhead}
      scroller={scroller}
    >
      <div
        className={classes(styles.list, hasBoxes && styles.boxed, hasLongTitles && styles.longTitles)}
        style={gaps as CSSProperties}
      >
        {header}
        <DayCards
          days={days}
          scroller={scroller}
          header={(day) => (
            <>
              {dayHeader ?? <DateHeader day={day} {...props} />}
              {!day.list?.length && emptyDayView}
              {!day.list?.length && more}
            </>
          )}
          row={(bill, day, isLast) => (
            <>
              <ListedBill bill={bill} day={day} config={config} isLast={isLast} {...props} />
              {isLast && more}
            </>
          )}
        />
        {footer}
      </div>
    </PullToRefresh>
  )
}

interface ListedBillProps
  extends Pick<
    Props,
    'source' | 'rowTapEnabled' | 'rowSubtitle' | 'hasSigns' | 'onBillTap' | 'selection' | 'onBillEdited'
  > {
  bill: BillFlowModel
  day: DailyFlowGroupModel
  config: AppTypesConfig | null
  isLast: boolean
}

function ListedBill(props: ListedBillProps) {
  const { bill, day, config, isLast, source } = props
  const { rowTapEnabled = true, rowSubtitle, hasSigns, onBillTap, selection, onBillEdited } = props
  const open = () =>
    onBillTap ? onBillTap(bill) : openBillDetail({ date: dayOf(bill, day), item: bill, source })
  return (
    <BillFlowRow
      bill={bill}
      config={config}
      isLast={isLast}
      subtitle={rowSubtitle}
      hasSign={hasSigns}
      onTap={rowTapEnabled ? open : undefined}
      selection={
        selection && {
          isSelected: selection.isSelected(bill),
          onChange: (isSelected) => selection.onChange(bill, isSelected),
        }
      }
      onEdited={onBillEdited}
    />
  )
}

function dayOf(bill: BillFlowModel, day: DailyFlowGroupModel): string {
  const moment = parseLocalDateTime(bill.datetime)
  return moment ? formatDate(moment) : day.date
}

/** "3.8 今天", "3.7 周五"; another year stands before it. */
export function dayTitleOf({ date }: DailyFlowGroupModel): string {
  const day = parseLocalDateTime(date) ?? new Date()
  if (isToday(day)) return formatDate(day, 'M.d 今天')
  const isThisYear = day.getFullYear() === new Date().getFullYear()
  return `${formatDate(day, isThisYear ? 'M.d' : 'yyyy.M.d')} ${weekdayLabel(day)}`
}

/** "3.8 周日", also today and in another year. */
export function weekdayTitleOf({ date }: DailyFlowGroupModel): string {
  const day = parseLocalDateTime(date) ?? new Date()
  return formatDate(day, `M.d ${weekdayLabel(day)}`)
}

function DateHeader({
  day,
  dayTitle = dayTitleOf,
  dayHeaderTrailing,
  markerColor,
}: Pick<Props, 'dayTitle' | 'dayHeaderTrailing' | 'markerColor'> & { day: DailyFlowGroupModel }) {
  return (
    <header className={styles.header}>
      <i style={{ background: markerColor }} />
      <h2 className="medium14_333333">{dayTitle(day)}</h2>
      <div>{dayHeaderTrailing?.(day)}</div>
    </header>
  )
}

export function EmptyDay({ text = '暂无账单\n快去记一笔吧~' }: { text?: string | undefined }) {
  return <p className={`${styles.empty} regular13_999999`}>{text}</p>
}

function LoadMoreButton({ onTap }: { onTap(): unknown }) {
  return (
    <TapGuard className={`${styles.more} medium13_666666`} onTap={onTap}>
      加载更多
      <img src={arrow} alt="" width={10} height={8} />
    </TapGuard>
  )
}
