import type { CSSProperties, ReactNode } from 'react'
import { BelongType } from '../../../shared/records/bill'
import { amountText, formatSignedAmount } from '../../core/amounts'
import { classes } from '../../ui/classes'
import arrowDown from '../../ui/icons/arrow-down-small.svg'
import arrowLeft from '../../ui/icons/arrow-left-gold.svg'
import arrowRight from '../../ui/icons/arrow-right-gold.svg'
import expenseIcon from '../../ui/icons/expense.svg'
import incomeIcon from '../../ui/icons/income.svg'
import next from '../../ui/icons/next.svg'
import remainIcon from '../../ui/icons/remain.svg'
import searchIcon from '../../ui/icons/search.svg'
import { ProfileAvatar } from '../../ui/pictures'
import wallet from '../../ui/pictures/wallet.svg'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import { userService } from '../account/UserService'
import { monthLabelOf, thisBookMonth } from '../book/bookMonths'
import { BudgetProgressBar } from '../budget/BudgetProgressBar'
import { openPartnerMatch, runWhenMatched } from '../match/openPartnerMatch'
import { AnimatedHomeCardSwitcher } from './cards/AnimatedHomeCardSwitcher'
import { cardFigures } from './cards/cardFigures'
import { HomeGuideTarget } from './guides/HomeGuideTarget'
import { homeCardGuide } from './guides/homeGuides'
import { HomeHeaderIcons } from './HomeHeaderIcons'
import type { HomeMainVM } from './HomeMainVM'
import styles from './HomeMonthSection.module.css'
import { openBudget, openMonth, openSearch } from './openFromHome'
import { trackHomeClick } from './trackHomeClick'

/** The month's figures on yellow ground: those of the book, one's own, or the partner's. */
export function HomeMonthSection({
  viewModel,
  onAnimating,
}: {
  viewModel: HomeMainVM
  onAnimating(isAnimating: boolean): void
}) {
  return (
    <div className={styles.section}>
      <HomeGuideTarget guide={homeCardGuide()}>
        <div className={styles.titleRow}>
          <HomeBookTitleSwitcher viewModel={viewModel} />
          <TapGuard className={`${styles.search} regular14_999999`} onTap={() => openSearch(viewModel)}>
            <img src={searchIcon} alt="" width={18} height={18} />
            搜索账单
          </TapGuard>
        </div>
        <section className={styles.stack} aria-label="本月收支">
          <AnimatedHomeCardSwitcher cards={viewModel.cards} onAnimating={onAnimating}>
            {(scope) => <MonthSummaryCard viewModel={viewModel} scope={scope} />}
          </AnimatedHomeCardSwitcher>
        </section>
      </HomeGuideTarget>
    </div>
  )
}

function bookTitleFor(scope: BelongType): { picture: ReactNode; title: string } {
  const avatar = (profile: ReturnType<typeof userService>['getUserInfo']) => (
    <ProfileAvatar profile={profile()} size={24} borderWidth={2} borderColor="white" />
  )
  if (scope === BelongType.me)
    return { picture: avatar(() => userService().getUserInfo()), title: '我的小口袋' }
  if (scope === BelongType.other)
    return { picture: avatar(() => userService().getFriendInfo()), title: '对方的口袋' }
  return { picture: <img src={wallet} alt="" width={26} height={26} />, title: '我们的口袋' }
}

function HomeBookTitleSwitcher({ viewModel }: { viewModel: HomeMainVM }) {
  const { cards } = viewModel
  const scope = useObservable(cards.cardScope)
  const hasPartner = userService().hasRealPartner()
  const { picture, title } = bookTitleFor(scope)
  const arrow = (previous: boolean, label: string, icon: string) => (
    <button type="button" aria-label={label} onClick={() => cards.stepCardScope(previous)}>
      <img src={icon} alt="" width={8} height={12} />
    </button>
  )
  return (
    <div className={styles.switcher}>
      {arrow(true, '上一个口袋', arrowLeft)}
      <h1 className="medium14_333333" aria-live="polite">
        <button type="button" disabled={hasPartner} onClick={() => openPartnerMatch(scope.label)}>
          {picture}
          {title}
        </button>
      </h1>
      {arrow(false, '下一个口袋', arrowRight)}
      {!hasPartner && (
        <button type="button" className={styles.invite} onClick={() => openPartnerMatch('邀请搭子')}>
          邀请搭子
        </button>
      )}
    </div>
  )
}

function MonthSummaryCard({ viewModel, scope }: { viewModel: HomeMainVM; scope: BelongType }) {
  const { budget, spent, expense, income, remain } = cardFigures(useObservable(viewModel.monthSummary), scope)
  const isLoaded = useObservable(viewModel.loadState) === 'done'
  const pickMonth = () => {
    trackHomeClick('日期筛选')
    return viewModel.pickHomeMonth()
  }
  const figure = (label: string, icon: string, cents: number, style: string | undefined) => {
    const amount = isLoaded ? formatSignedAmount(cents, { showPlus: false }) : '—'
    return (
      <button
        type="button"
        className={classes(styles.figure, style, 'figure')}
        onClick={() => runWhenMatched(() => openMonth(viewModel, '收支'))}
      >
        <img src={icon} alt="" width={18} height={18} />
        <span className={styles.label}>{label}</span>
        <strong data-figure={label} style={{ '--letters': amount.length } as CSSProperties}>
          {amount}
        </strong>
      </button>
    )
  }
  return (
    <div className={styles.card}>
      <div className={styles.top}>
        <button
          type="button"
          className={classes(styles.month, 'medium14_444444')}
          onClick={() => runWhenMatched(pickMonth)}
        >
          {/* Which month has the newest bill is known later; mostly it is this one. */}
          {useObservable(viewModel.monthLabel) ?? monthLabelOf(thisBookMonth())}
          <img src={arrowDown} alt="" width={10} height={8} />
        </button>
        <HomeHeaderIcons viewModel={viewModel} />
      </div>
      {figure('支出', expenseIcon, expense, styles.expense)}
      <div className={styles.pair}>
        {figure('收入', incomeIcon, income, styles.income)}
        {figure('结余', remainIcon, remain, styles.remain)}
      </div>
      {isLoaded ? (
        <BudgetLine
          owner={scope.shortLabel}
          budget={budget}
          spent={spent}
          onTap={() => runWhenMatched(() => openBudget(viewModel, scope))}
        />
      ) : (
        <div className={styles.budget} />
      )}
    </div>
  )
}

interface BudgetLineProps {
  owner: string
  /** cents */
  budget: number
  spent: number
  onTap(): unknown
}

/** What is left of the month's budget, or the way to one. */
function BudgetLine({ owner, budget, spent, onTap }: BudgetLineProps) {
  const left = budget - spent
  const amount = amountText(Math.abs(left))
  return (
    <TapGuard className={classes(styles.budget, budget === 0 && styles.unset)} onTap={onTap}>
      <span className="medium14_333333">
        {budget === 0 && `去设置${owner}的预算`}
        {budget > 0 && `${owner}的月${left < 0 ? '预算超支' : '剩余预算'}`}
        {budget > 0 && (
          <span className="figure" style={{ '--letters': amount.length } as CSSProperties}>
            {amount}
          </span>
        )}
        <img src={next} alt="" width={12} height={12} />
      </span>
      {budget > 0 && <BudgetProgressBar spent={spent} target={budget} height={12} />}
    </TapGuard>
  )
}
