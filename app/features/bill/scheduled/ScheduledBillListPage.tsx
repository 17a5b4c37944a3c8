import { useRef } from 'react'
import { FlowType, flowTypeFromValue } from '../../../../shared/records/bill'
import { categoryImageByName } from '../../../../shared/records/category'
import type { ScheduledBillModel } from '../../../../shared/records/scheduledBill'
import { amountText } from '../../../core/amounts'
import { PrimaryButton, ShadowCard } from '../../../ui/buttons'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { PullToRefresh } from '../../../ui/PullToRefresh'
import { RoundedImage } from '../../../ui/pictures'
import emptyPicture from '../../../ui/pictures/scheduled-bills.svg'
import { SwipeRow } from '../../../ui/SwipeRow'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { useAppTypesConfig } from '../../category/categoryConfig'
import { billBelongOfAmountUser } from '../billBelongType'
import styles from './ScheduledBillListPage.module.css'
import type { ScheduledBillListViewModel } from './ScheduledBillListViewModel'
import { periodTextOf } from './schedule'

interface Props {
  viewModel: ScheduledBillListViewModel
}

export function ScheduledBillListPage({ viewModel }: Props) {
  useObservable(viewModel)
  const { isEmpty } = viewModel
  const add = !isEmpty && (
    <TapGuard className={`${styles.add} medium14_333333`} onTap={() => viewModel.openEditor()}>
      + 添加
    </TapGuard>
  )
  return (
    <LoadStatePageScaffold
      title="定时记账"
      barHeight={36}
      actions={add}
      loadState={viewModel.loadState.value}
      onRetry={() => viewModel.reloadScheduledBills()}
    >
      {!isEmpty && <RuleList viewModel={viewModel} />}
      {isEmpty && (
        <div className={styles.empty}>
          <img src={emptyPicture} alt="" width={180} height={140} />
          <p className="regular15_999999">
            {'工资、生活费、房租、公共交通等固定\n支出都可以添加定时记账喔～'}
          </p>
          <PrimaryButton onTap={() => viewModel.openEditor()}>创建定时记账</PrimaryButton>
        </div>
      )}
    </LoadStatePageScaffold>
  )
}

function RuleList({ viewModel }: Props) {
  const scroller = useRef<HTMLDivElement>(null)
  const sections = [
    ['进行中', viewModel.inProgress],
    ['已结束', viewModel.finished],
  ] as const
  return (
    <PullToRefresh
      scroller={scroller}
      onRefresh={() => viewModel.reloadScheduledBills()}
      onLoadMore={viewModel.hasMore.value ? () => viewModel.loadScheduledBills() : undefined}
    >
      <div className={styles.list}>
        {sections.map(
          ([title, rules]) =>
            rules.length > 0 && (
              <section key={title} aria-label={title}>
                <h2 className="medium15_333333">{title}</h2>
                {rules.items.map((rule) => (
                  <RuleRow key={rule.id} rule={rule} viewModel={viewModel} />
                ))}
              </section>
            ),
        )}
      </div>
    </PullToRefresh>
  )
}

function RuleRow({ rule, viewModel }: Props & { rule: ScheduledBillModel }) {
  const name = rule.amount_type ?? ''
  const isExpense = rule.flow_type === FlowType.expense.value
  const config = useAppTypesConfig()
  const picture = config && categoryImageByName(config, flowTypeFromValue(rule.flow_type), name)
  return (
    <ShadowCard className={styles.card}>
      <SwipeRow
        action="删除"
        label={`删除 ${name}`}
        isOnlyWay
        onAction={() => void viewModel.confirmDeleteScheduledBill(rule)}
      >
        <TapGuard className={styles.row} onTap={() => viewModel.openEditor(rule.id)}>
          {picture && <RoundedImage source={picture} width={24} />}
          <span className={styles.name}>
            <span className="medium14_333333">
              {isExpense ? '支出' : '收入'}-{name}
            </span>
            <span className="regular13_999999">{billBelongOfAmountUser(rule.amount_user).label}</span>
          </span>
          <span className={styles.amount}>
            <span className="dinproM15_333333">
              {isExpense ? '-' : '+'}
              {amountText(rule.amount ?? 0)}
            </span>
            <span className="regular13_999999">{periodTextOf(rule)}</span>
            {!rule.forever && rule.end_time && (
              <span className="regular13_999999">{rule.end_time.slice(0, 10).replaceAll('-', '.')}结束</span>
            )}
          </span>
        </TapGuard>
      </SwipeRow>
    </ShadowCard>
  )
}
