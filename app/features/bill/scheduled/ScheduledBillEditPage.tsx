import { monthEnd } from '../../../../shared/records/scheduledBill'
import { commonStore } from '../../../core/stores'
import { PrimaryButton, ShadowCard } from '../../../ui/buttons'
import checked from '../../../ui/icons/checkbox-on.svg'
import { SettingsRow } from '../../../ui/rows'
import { TapGuard } from '../../../ui/TapGuard'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import styles from './ScheduledBillEditPage.module.css'
import type { ScheduledBillEditViewModel } from './ScheduledBillEditViewModel'
import { periodTextOf } from './schedule'

const longestRemark = 25

export function ScheduledBillEditPage({ viewModel }: { viewModel: ScheduledBillEditViewModel }) {
  useObservable(viewModel)
  const rule = viewModel.rule.value
  const amount = viewModel.amountText.value
  const period = rule.period === monthEnd ? '月末' : periodTextOf(rule)
  return (
    <TitledPageScaffold
      title={viewModel.id === null ? '创建定时记账' : '编辑定时记账'}
      loadState={viewModel.loadState.value}
      onRetry={() => viewModel.loadScheduledBill({ isAsked: true })}
      footer={
        <div className={styles.footer}>
          <PrimaryButton
            isIncomplete={viewModel.problem !== null}
            style={{ color: 'var(--text)', borderRadius: 25 }}
            onTap={() => viewModel.saveScheduledBill()}
          >
            保存
          </PrimaryButton>
        </div>
      }
    >
      <div className={styles.cards}>
        <ShadowCard>
          <SettingsRow
            title="类别"
            value={rule.amount_type || '请选择类别'}
            isUnset={!rule.amount_type}
            onTap={() => viewModel.openScheduledBillCategoryDialog()}
          />
          <SettingsRow
            title="金额"
            value={amount ? commonStore().currencySymbol + amount : '请输入金额'}
            isUnset={!amount}
            onTap={() => viewModel.openScheduledBillAmountKeypad()}
          />
          <SettingsRow
            title="关联方"
            value={viewModel.belongType.value.label}
            onTap={() => viewModel.pickBelongType()}
          />
          <SettingsRow
            title="关联资产账户"
            value={rule.asset_name || '不关联'}
            isUnset={!rule.asset_name}
            onTap={() => viewModel.openScheduledBillAssetPicker()}
          />
        </ShadowCard>
        <ShadowCard>
          <SettingsRow
            title="重复周期"
            value={period || '工作日'}
            isUnset={!period}
            onTap={() => viewModel.openTimerBillMethodDialog()}
          />
          <SettingsRow
            title="结束方式"
            hasArrow
            value={
              <ScheduledBillEndModeSelector
                forever={rule.forever === true}
                onChoose={(forever) => viewModel.chooseEndMode(forever)}
              />
            }
          />
          {!rule.forever && (
            <p className={`${styles.deadline} regular13_999999`}>{rule.end_time?.replaceAll('-', '.')}结束</p>
          )}
        </ShadowCard>
        <ShadowCard>
          <SettingsRow
            title="备注（选填）"
            hasArrow
            value={
              <input
                aria-label="备注"
                value={rule.remark ?? ''}
                maxLength={longestRemark}
                placeholder={`点击输入备注(0/${longestRemark})`}
                onChange={(event) => viewModel.typeRemark(event.target.value)}
              />
            }
          />
        </ShadowCard>
      </div>
    </TitledPageScaffold>
  )
}

interface SelectorProps {
  forever: boolean
  onChoose(forever: boolean): unknown
}

function ScheduledBillEndModeSelector({ forever, onChoose }: SelectorProps) {
  const option = (label: string, value: boolean) => (
    <TapGuard
      role="radio"
      aria-checked={value === forever}
      className={value === forever ? 'medium14_333333' : 'regular14_999999'}
      onTap={() => onChoose(value)}
    >
      {value === forever ? <img src={checked} alt="" width={16} height={16} /> : <i />}
      {label}
    </TapGuard>
  )
  return (
    <span className={styles.endModes} role="radiogroup" aria-label="结束方式">
      {option('长期有效', true)}
      {option('定期结束', false)}
    </span>
  )
}
