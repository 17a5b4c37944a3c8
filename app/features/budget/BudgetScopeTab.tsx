import { BudgetType } from '../../../shared/records/billChoices'
import { formatSignedAmount } from '../../core/amounts'
import { PrimaryButton, ShadowCard } from '../../ui/buttons'
import { ArcGauge } from '../../ui/drawings/ArcGauge'
import edit from '../../ui/icons/edit.svg'
import { stayPlayed } from '../../ui/motion/stayPlayed'
import { LoadFailedNotice, PictureNotice } from '../../ui/PictureNotice'
import coins from '../../ui/pictures/coin-pile.svg'
import emptyMonth from '../../ui/pictures/empty-month.svg'
import { adaptHeight } from '../../ui/screen'
import { TapGuard } from '../../ui/TapGuard'
import { userService } from '../account/UserService'
import { openPartnerMatch } from '../match/openPartnerMatch'
import styles from './BudgetScopeTab.module.css'
import type { BudgetViewModel } from './BudgetViewModel'
import { dailyBudget, remainingBudget, remainingForCategory, usageRatio } from './budgetFigures'
import { CategoryBudgetCard } from './CategoryBudgetCard'

interface Props {
  type: BudgetType
  viewModel: BudgetViewModel
}

const amount = (cents: number) => formatSignedAmount(cents, { showPlus: false })

/** The month's budget of one owner, in all and by category. */
export function BudgetScopeTab({ type, viewModel }: Props) {
  const budget = viewModel.budgetOf(type)
  const month = viewModel.budgetMonth.value
  const isLoaded = viewModel.loadState.value === 'done'
  const categories = budget.type_target_list ?? []
  /** Before the budgets have come nobody can say that nothing was spent. */
  const figure = (label: string, cents: number) => (
    <div>
      <dt className="regular13_999999">{label}</dt>
      <dd className="dinproM15_333333">{isLoaded ? amount(cents) : '—'}</dd>
    </div>
  )
  return (
    <div ref={stayPlayed} className={styles.tab}>
      <ShadowCard className={styles.month}>
        <h2 className="medium15_333333">
          <img src={coins} alt="" height={24} />
          {type.word}的月度预算
        </h2>
        <MonthGauge type={type} viewModel={viewModel} />
        <dl className={styles.figures}>
          {figure('剩余预算', remainingBudget(budget))}
          {figure('已支出', budget.total_expense)}
          {figure('日均预算', dailyBudget(budget, month))}
        </dl>
      </ShadowCard>
      <header className={styles.header}>
        <h2 className="medium15_333333">分类预算</h2>
        <TapGuard className="medium14_333333" onTap={() => viewModel.addCategoryBudget()}>
          <img src={edit} alt="" width={16} height={16} />
          添加
        </TapGuard>
      </header>
      {categories.length === 0 && isLoaded && <NoCategories type={type} viewModel={viewModel} />}
      {viewModel.loadState.value === 'error' && (
        <LoadFailedNotice onRetry={() => viewModel.loadCategoryBudgets()} />
      )}
      {categories.map((item) => (
        <CategoryBudgetCard
          key={item.amount_type_id}
          className={styles.category}
          budgetItem={item}
          opens={{
            date: viewModel.firstDay,
            remain_budget: remainingForCategory(budget, item.amount_type_id),
            belong_type: type.belongType,
          }}
        />
      ))}
    </div>
  )
}

function MonthGauge({ type, viewModel }: Props) {
  const { total_target, total_expense } = viewModel.budgetOf(type)
  const ratio = usageRatio(total_expense, total_target)
  const isSet = total_target !== 0
  return (
    <ArcGauge
      width={adaptHeight(287)}
      strokeWidth={adaptHeight(22)}
      ratio={ratio}
      color={ratio > 0.9 ? '#e26955' : '#fbde73'}
    >
      {viewModel.loadState.value === 'done' && (
        <TapGuard className={styles.total} onTap={() => viewModel.editMonthBudget()}>
          {isSet && <span className="regular13_999999">总预算</span>}
          {isSet ? (
            <span className={styles.amount}>
              <strong className="figure">{amount(total_target)}</strong>
              <img src={edit} alt="修改" width={20} height={20} />
            </span>
          ) : (
            <span className="medium15_333333">设置{type.word}的月度预算&gt;</span>
          )}
        </TapGuard>
      )}
    </ArcGauge>
  )
}

function NoCategories({ type, viewModel }: Props) {
  if (type !== BudgetType.me && !userService().hasRealPartner())
    return (
      <PictureNotice picture={emptyMonth} text="暂未匹配搭子">
        <PrimaryButton onTap={() => openPartnerMatch()}>去邀请搭子</PrimaryButton>
      </PictureNotice>
    )
  const canSync = viewModel.budgetOf(type).has_prev
  return (
    <TapGuard
      className={styles.empty}
      onTap={() => (canSync ? viewModel.confirmBudgetSync() : viewModel.addCategoryBudget())}
    >
      <PictureNotice picture={emptyMonth} text="暂无分类预算">
        <span className="medium14_333333">{canSync ? '快速同步上月预算 >' : '去添加 >'}</span>
      </PictureNotice>
    </TapGuard>
  )
}
