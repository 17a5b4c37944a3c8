import { cashSymbol, typedAmount } from '../../core/amounts'
import { BottomButtonBar, ShadowCard } from '../../ui/buttons'
import { Field, TextField } from '../../ui/fields'
import next from '../../ui/icons/next.svg'
import { ThinDivider } from '../../ui/marks'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import { useObservable } from '../../ui/useObservable'
import styles from './VaultPlanFormPage.module.css'
import type { VaultPlanFormViewModel } from './VaultPlanFormViewModel'
import {
  usualPlanAmount,
  usualPlanName,
  vaultPeriodEstimateLabel,
  vaultPeriodPickerLabel,
  vaultPlanEstimate,
} from './vaultPlans'

const arrow = <img src={next} alt="" width={14} height={14} />

export function VaultPlanFormPage({ viewModel }: { viewModel: VaultPlanFormViewModel }) {
  useObservable(viewModel)
  const { amountText, planFormAmountText, planName } = viewModel
  const [way, period] = [viewModel.way.value, viewModel.period.value]
  const create = <BottomButtonBar onTap={() => viewModel.createVaultPlan()}>开启自动攒钱计划</BottomButtonBar>
  return (
    <TitledPageScaffold title="攒钱计划" footer={create}>
      <ShadowCard className={styles.card}>
        <TextField
          label="自动攒钱计划名称"
          value={planName.value}
          hint={usualPlanName}
          onType={(text, isComposing) => viewModel.typePlanName(text, isComposing)}
        />
        <ThinDivider />
        <Field
          label="攒钱方式"
          value={way.label}
          trailing={arrow}
          onTap={() => viewModel.pickVaultPlanWay()}
        />
        <ThinDivider />
        <Field
          label="每次攒入金额"
          value={typedAmount(amountText.value, cashSymbol)}
          hint={usualPlanAmount()}
          trailing={<span className="medium13_333333">元</span>}
          onTap={() => viewModel.editVaultPlanAmount()}
        />
        <p className="regular13_999999">目前仅支持攒入人民币。</p>
        <ThinDivider />
        <Field
          label="攒多久"
          value={vaultPeriodPickerLabel(period)}
          hint="点击选择周期"
          trailing={arrow}
          onTap={() => viewModel.pickVaultPlanPeriod()}
        />
        <p className={styles.estimate}>
          {way.label}
          <em>{planFormAmountText}元</em>，{vaultPeriodEstimateLabel(period)}后大约可得
          <em>{vaultPlanEstimate(planFormAmountText, period, way)}</em>元
        </p>
      </ShadowCard>
    </TitledPageScaffold>
  )
}
