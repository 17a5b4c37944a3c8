import { type ReactNode, type Ref, useRef } from 'react'
import type { AssetAccountModel } from '../../../shared/records/asset'
import { formatSignedAmount, typedAmount } from '../../core/amounts'
import { commonStore } from '../../core/stores'
import { BottomButtonBar, ShadowCard } from '../../ui/buttons'
import { type DragSortController, DragSortGrid } from '../../ui/DragSortGrid'
import { FieldBox } from '../../ui/fields'
import next from '../../ui/icons/next.svg'
import swap from '../../ui/icons/swap.svg'
import { ThinDivider } from '../../ui/marks'
import { RoundedImage } from '../../ui/pictures'
import { TapGuard } from '../../ui/TapGuard'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import { useObservable } from '../../ui/useObservable'
import styles from './AssetTransferPage.module.css'
import type { AssetTransferVM } from './AssetTransferVM'

const arrow = <img src={next} alt="" width={16} height={16} />

export function AssetTransferPage({ viewModel }: { viewModel: AssetTransferVM }) {
  useObservable(viewModel)
  const date = viewModel.dateText.value
  const fee = useRef<HTMLDivElement>(null)
  return (
    <TitledPageScaffold
      title="转账"
      footer={<BottomButtonBar onTap={() => viewModel.submitAssetTransfer()}>转账</BottomButtonBar>}
    >
      <TransferAccountsCard viewModel={viewModel} />
      <ShadowCard className={styles.form}>
        <FormRow label="转账金额">
          <FieldBox
            label="转账金额"
            value={typedAmount(viewModel.amountText.value)}
            hint="点击输入金额"
            onTap={() => viewModel.editTransferAmount()}
          />
        </FormRow>
        <ThinDivider />
        <FormRow label="转账时间">
          <FieldBox
            label="转账时间"
            value={
              viewModel.isToday ? (
                <>
                  今天<span className="regular13_999999">（{date}）</span>
                </>
              ) : (
                date
              )
            }
            trailing={arrow}
            onTap={() => viewModel.pickTransferDate()}
          />
        </FormRow>
        <ThinDivider />
        <FormRow label="手续费" ref={fee}>
          <FieldBox
            label="手续费"
            value={viewModel.feeText.value}
            hint="0.00（不计入支出）"
            trailing={<span className="medium13_333333">{commonStore().currencySymbol}</span>}
            onTap={() => viewModel.editTransferFee(fee.current)}
          />
        </FormRow>
        <ThinDivider />
        <FormRow label="备注" suffix="（选填）">
          <FieldBox
            label="备注"
            value={viewModel.remarkText.value}
            hint="点击输入备注"
            onTap={() => viewModel.editTransferRemark()}
          />
        </FormRow>
      </ShadowCard>
    </TitledPageScaffold>
  )
}

function TransferAccountsCard({ viewModel }: { viewModel: AssetTransferVM }) {
  const grid = useRef<DragSortController>(null)
  return (
    <ShadowCard className={styles.accounts}>
      <DragSortGrid
        items={[viewModel.fromAccount.value, viewModel.toAccount.value]}
        keyOf={({ id }) => String(id)}
        itemHeight={56}
        controller={grid}
        onReorder={(from, to) => viewModel.swapTransferAccounts(from, to)}
      >
        {(account, index) => (
          <TransferAccountRow
            account={account}
            role={index === 0 ? '转出账户' : '转入账户'}
            onTap={() => viewModel.pickTransferAccount(index === 0)}
          />
        )}
      </DragSortGrid>
      <TapGuard className={styles.swap} aria-label="交换账户" onTap={() => grid.current?.swapItems(0, 1)}>
        <img src={swap} alt="" width={36} height={36} />
      </TapGuard>
    </ShadowCard>
  )
}

interface RowProps {
  account: AssetAccountModel
  /** Which of the two it is; its name while no account is chosen. */
  role: string
  onTap(): void
}

function TransferAccountRow({ account: { icon, name, balance }, role, onTap }: RowProps) {
  return (
    <TapGuard className={styles.account} aria-label={`${role} ${name ?? ''}`} onTap={onTap}>
      {icon ? <RoundedImage source={icon} width={24} /> : <i />}
      <span className={`${styles.name} medium14_333333`}>{name || role}</span>
      {balance === null ? (
        arrow
      ) : (
        <span className="medium14_333333">{formatSignedAmount(balance, { showPlus: false })}</span>
      )}
    </TapGuard>
  )
}

interface FormRowProps {
  label: string
  suffix?: string
  children: ReactNode
  ref?: Ref<HTMLDivElement>
}

function FormRow({ label, suffix, children, ref }: FormRowProps) {
  return (
    <div ref={ref} className={styles.row}>
      <span className="medium14_333333">
        {label}
        {suffix && <span className="regular14_999999">{suffix}</span>}
      </span>
      {children}
    </div>
  )
}
