import type { ReactNode } from 'react'
import { commonStore } from '../../core/stores'
import { BottomButtonBar, ShadowCard } from '../../ui/buttons'
import edit from '../../ui/icons/edit.svg'
import next from '../../ui/icons/next.svg'
import { ThinDivider } from '../../ui/marks'
import { TapGuard } from '../../ui/TapGuard'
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

export function VaultPlanFormPage({ viewModel }: { viewModel: VaultPlanFormViewModel }) {
  useObservable(viewModel)
  const { amountText, planFormAmountText, planName } = viewModel
  const [way, period] = [viewModel.way.value, viewModel.period.value]
  const create = <BottomButtonBar onTap={() => viewModel.createVaultPlan()}>开启自动攒钱计划</BottomButtonBar>
  return (
    <TitledPageScaffold title="攒钱计划" footer={create}>
      <ShadowCard className={styles.card}>
        <label className={styles.field}>
          <span className="medium14_333333">自动攒钱计划名称</span>
          <span className={styles.box}>
            <input
              className="medium13_333333"
              placeholder={usualPlanName}
              value={planName.value}
              onChange={({ target, nativeEvent }) =>
                viewModel.typePlanName(target.value, (nativeEvent as InputEvent).isComposing)
              }
              onCompositionEnd={(event) => viewModel.typePlanName(event.currentTarget.value)}
            />
            <img src={edit} alt="" width={16} height={16} />
          </span>
        </label>
        <ThinDivider />
        <Field label="攒钱方式" onTap={() => viewModel.pickVaultPlanWay()}>
          {way.label}
          <img src={next} alt="" width={14} height={14} />
        </Field>
        <ThinDivider />
        <Field label="每次攒入金额" onTap={() => viewModel.editVaultPlanAmount()}>
          {amountText.value ? (
            amountText.value.replace(/^(-?)/, `$1${commonStore().currencySymbol}`)
          ) : (
            <span className="regular13_999999">{usualPlanAmount()}</span>
          )}
          <span>元</span>
        </Field>
        <p className="regular13_999999">目前仅支持攒入人民币。</p>
        <ThinDivider />
        <Field label="攒多久" onTap={() => viewModel.pickVaultPlanPeriod()}>
          {vaultPeriodPickerLabel(period)}
          <img src={next} alt="" width={14} height={14} />
        </Field>
        <p className={styles.estimate}>
          {way.label}
          <em>{planFormAmountText}元</em>，{vaultPeriodEstimateLabel(period)}后大约可得
          <em>{vaultPlanEstimate(planFormAmountText, period, way)}</em>元
        </p>
      </ShadowCard>
    </TitledPageScaffold>
  )
}

function Field({ label, onTap, children }: { label: string; onTap(): unknown; children: ReactNode }) {
  return (
    <div className={styles.field}>
      <span className="medium14_333333">{label}</span>
      <TapGuard className={styles.box} onTap={onTap} aria-label={label}>
        {children}
      </TapGuard>
    </div>
  )
}
