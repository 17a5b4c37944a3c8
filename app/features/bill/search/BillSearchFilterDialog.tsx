import { useState } from 'react'
import { amountText, centsOfYuan } from '../../../core/amounts'
import next from '../../../ui/icons/next.svg'
import { showCalculatorDialog } from '../../../ui/keypad/CalculatorPanel'
import { dismissOverlay, showOverlay } from '../../../ui/overlay'
import { ConfirmSheet } from '../../../ui/sheets/ConfirmSheet'
import { TapGuard } from '../../../ui/TapGuard'
import { showToast } from '../../../ui/toast'
import { showBillCategorySelectDialog } from '../../category/BillCategorySelectDialog'
import { type BillSearchFilter, emptyFilter, FilterAssociateType, FilterBillType } from './BillSearchFilter'
import styles from './BillSearchFilterDialog.module.css'
import { ChoiceChip, ChoiceGroup, RangeDash } from './ChoiceChip'

const tag = 'BillSearchFilterDialog'

/** Gives nothing when it is put away: the filter then stays as it was. */
export function showBillSearchFilterDialog(filter: BillSearchFilter): Promise<BillSearchFilter | undefined> {
  return showOverlay(<BillSearchFilterDialog initial={filter} />, { tag, align: 'bottom' })
}

function BillSearchFilterDialog({ initial }: { initial: BillSearchFilter }) {
  const [filter, setFilter] = useState(initial)
  const change = (part: Partial<BillSearchFilter>) => setFilter((now) => ({ ...now, ...part }))
  const { billType, categories, owner, minAmount, maxAmount } = filter

  const chooseType = async (type: FilterBillType) => {
    if (!type.flowType) return change({ billType: type, categories: [] })
    const chosen = await showBillCategorySelectDialog(type.flowType, type === billType ? categories : [])
    if (chosen) change({ billType: type, categories: chosen })
  }
  return (
    <ConfirmSheet
      title="账单筛选"
      height={379}
      leading={
        <TapGuard className={styles.reset} onTap={() => setFilter(emptyFilter)}>
          重置
        </TapGuard>
      }
      onCancel={() => dismissOverlay(tag)}
      onConfirm={() => dismissOverlay(tag, filter)}
    >
      <ChoiceGroup title="账单类型">
        {FilterBillType.members.map((type) => (
          <ChoiceChip key={type.name} isChosen={type === billType} onTap={() => chooseType(type)}>
            {type.label}
            {type.flowType && <img src={next} alt="" width={12} height={12} />}
          </ChoiceChip>
        ))}
      </ChoiceGroup>
      <ChoiceGroup title="账单关联人">
        {FilterAssociateType.members.map((type) => (
          <ChoiceChip key={type.name} isChosen={type === owner} onTap={() => change({ owner: type })}>
            {type.label}
          </ChoiceChip>
        ))}
      </ChoiceGroup>
      <ChoiceGroup title="金额范围">
        <AmountChip
          label="最小"
          cents={minAmount}
          refusal={(cents) => (maxAmount > 0 && cents >= maxAmount ? '最小金额不能大于最大金额' : null)}
          onSet={(cents) => change({ minAmount: cents })}
        />
        <RangeDash />
        <AmountChip
          label="最大"
          cents={maxAmount}
          refusal={(cents) => (minAmount > 0 && cents <= minAmount ? '最大金额不能小于最小金额' : null)}
          onSet={(cents) => change({ maxAmount: cents })}
        />
      </ChoiceGroup>
    </ConfirmSheet>
  )
}

interface AmountChipProps {
  label: string
  /** Above 0 once it is set. */
  cents: number
  /** Why an amount can't be taken. None at all can always be. */
  refusal(cents: number): string | null
  onSet(cents: number): void
}

function AmountChip({ label, cents, refusal, onSet }: AmountChipProps) {
  const take = (yuan: number) => {
    const amount = centsOfYuan(yuan)
    const problem = amount < 0 ? '金额不能小于 0 哦~' : amount > 0 && refusal(amount)
    if (problem) showToast(problem)
    else onSet(amount)
  }
  const ask = () => showCalculatorDialog({ title: `设置${label}金额`, onConfirm: (_, yuan) => take(yuan) })
  return (
    <ChoiceChip isChosen={cents > 0} onTap={ask}>
      {cents > 0 ? amountText(cents) : label}
    </ChoiceChip>
  )
}
