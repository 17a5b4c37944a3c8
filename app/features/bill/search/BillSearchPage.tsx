import { type MouseEvent, type RefObject, useRef } from 'react'
import type { FlowSearchResultModel } from '../../../../shared/records/bill'
import { formatAmountWithWan } from '../../../core/amounts'
import { pause } from '../../../core/pause'
import { popPage, RoundBackButton, ShadowCard } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import arrow from '../../../ui/icons/arrow-down-small.svg'
import { LoadFailedNotice, PictureNotice } from '../../../ui/PictureNotice'
import nothingFound from '../../../ui/pictures/empty-state.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { DailyFlowListView } from '../list/DailyFlowListView'
import { isFilterActive } from './BillSearchFilter'
import styles from './BillSearchPage.module.css'
import { type BillSearchViewModel, nothingFoundText } from './BillSearchViewModel'
import { shortLabelOf } from './DateRangeChoice'
import { SearchKeywordField } from './SearchKeywordField'

interface Props {
  viewModel: BillSearchViewModel
}

export function BillSearchPage({ viewModel }: Props) {
  const field = useRef<HTMLInputElement>(null)
  const submit = () => {
    // Without a keyword the person is asked for one, and may type it at once.
    if (viewModel.keyword.value) field.current?.blur()
    return viewModel.submitBillSearch()
  }
  const leave = async () => {
    await putKeyboardAway(field, 80)
    popPage()
  }
  return (
    <main className={styles.page} aria-label="搜索账单">
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the focus where it is */}
      <header className={styles.header} onMouseDown={leaveFocus}>
        <search className={styles.bar}>
          <RoundBackButton onTap={() => void leave()} />
          <SearchKeywordField keyword={viewModel.keyword} field={field} onSubmit={submit} />
          <TapGuard className={`${styles.submit} medium14_666666`} onTap={submit}>
            搜索
          </TapGuard>
        </search>
        <SearchPeriodFilterBar viewModel={viewModel} field={field} />
      </header>
      <div className={styles.result}>
        <SearchResult viewModel={viewModel} />
      </div>
    </main>
  )
}

/** A tap on a button leaves the keyboard open until the button puts it away. */
function leaveFocus(press: MouseEvent) {
  if (!(press.target instanceof HTMLInputElement)) press.preventDefault()
}

/** What moves while the keyboard goes would jump. */
async function putKeyboardAway({ current }: RefObject<HTMLInputElement | null>, time: number): Promise<void> {
  if (!current || document.activeElement !== current) return
  current.blur()
  await pause(time)
}

function SearchPeriodFilterBar({ viewModel, field }: Props & { field: RefObject<HTMLInputElement | null> }) {
  const period = useObservable(viewModel.period)
  const isActive = isFilterActive(useObservable(viewModel.filter))
  const open = (sheet: () => Promise<void>) => async () => {
    await putKeyboardAway(field, 100)
    await sheet()
  }
  return (
    <div className={styles.choices}>
      <TapGuard className="medium14_333333" onTap={open(() => viewModel.openSearchMonthRange())}>
        {shortLabelOf(period)}
        <img src={arrow} alt="" width={10} height={8} />
      </TapGuard>
      <TapGuard
        className={isActive ? 'medium14_E8BC1B' : 'medium14_666666'}
        aria-pressed={isActive}
        onTap={open(() => viewModel.openSearchFilter())}
      >
        筛选
        <FunnelIcon />
      </TapGuard>
    </div>
  )
}

/** In the colour of its text. */
function FunnelIcon() {
  return (
    <svg width="14" height="14" viewBox="0 0 14 14" aria-hidden="true">
      <path
        d="M1.8 2.2h10.4L8.4 7v4.4l-2.8 1.2V7z"
        fill="none"
        stroke="currentColor"
        strokeWidth="1.5"
        strokeLinejoin="round"
      />
    </svg>
  )
}

function SearchResult({ viewModel }: Props) {
  const result = useObservable(viewModel.result)
  const hasFailed = useObservable(viewModel.loadState) === 'error'
  if (!result) return hasFailed && <LoadFailedNotice onRetry={() => viewModel.submitBillSearch()} />
  if (result.list.length === 0)
    return (
      <div className={styles.nothing}>
        <PictureNotice picture={nothingFound} text={nothingFoundText} textStyle="regular15_999999" gap={24} />
      </div>
    )
  return (
    <DailyFlowListView
      // Another answer begins at its top.
      key={viewModel.answeredKey}
      days={result.list}
      source="搜索结果页"
      gapAbove
      header={<SearchSummaryCard result={result} />}
      onEndReached={viewModel.hasMore ? () => viewModel.loadNextPage() : undefined}
    />
  )
}

function SearchSummaryCard({ result }: { result: FlowSearchResultModel }) {
  const { expense_count, total_expense, income_count, total_income } = result
  return (
    <ShadowCard className={styles.summary}>
      <h2 className="medium14_333333">搜索汇总</h2>
      <p className="regular15_666666">
        支出{expense_count}笔
        <strong className={classes(styles.expense, 'figure')}>{formatAmountWithWan(total_expense)}</strong>
      </p>
      <p className="regular15_666666">
        收入{income_count}笔
        <strong className={classes(styles.income, 'figure')}>{formatAmountWithWan(total_income)}</strong>
      </p>
    </ShadowCard>
  )
}
