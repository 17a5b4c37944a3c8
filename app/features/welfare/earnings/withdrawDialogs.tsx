import type { ReactNode } from 'react'
import { cashText } from '../../../core/amounts'
import { PrimaryButton } from '../../../ui/buttons'
import { CloseButton } from '../../../ui/CloseButton'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import alipay from '../../../ui/icons/alipay.svg'
import { showOverlay } from '../../../ui/overlay'
import styles from './withdrawDialogs.module.css'

/** Before the first withdrawal. */
export const whyToBind = (
  <div className={styles.binding}>
    <img src={alipay} alt="" width={48} height={48} />
    <p>为了您的资金安全，需前往支付宝APP授权绑定之后才可以提现，只需绑定一次，后续均提现至该支付宝账号。</p>
  </div>
)

/** Whether the person goes on to the payment app. */
export async function showBindingPrompt(content: ReactNode): Promise<boolean> {
  const isConfirmed = await showCustomMessageDialog({
    title: '绑定支付宝账号?',
    content,
    confirmText: '去支付宝绑定',
    showTopClose: true,
  })
  return isConfirmed === true
}

/** Whether the withdrawal is confirmed. A negative amount is everything. */
export async function showWithdrawConfirmDialog(account: string, amount: number): Promise<boolean> {
  const isConfirmed = await showOverlay<boolean>(
    (answer) => <WithdrawConfirmDialog account={account} amount={amount} answer={answer} />,
    { tag: 'alipay_withdraw_confirm_dialog', align: 'bottom' },
  )
  return isConfirmed === true
}

interface Props {
  account: string
  amount: number
  answer(isConfirmed: boolean): void
}

function WithdrawConfirmDialog({ account, amount, answer }: Props) {
  return (
    <div className={styles.sheet}>
      <header>
        <h2 className="medium15_333333">提现确认</h2>
        <CloseButton className={styles.close} onTap={() => answer(false)} />
      </header>
      <p className="medium14_333333">
        提现金额：<span className={styles.amount}>{amount < 1 ? '全部提现' : cashText(amount)}</span>
      </p>
      <div className={`${styles.account} medium14_333333`}>
        <img src={alipay} alt="" width={24} height={24} />
        支付宝账号
        <span>{account}</span>
      </div>
      <PrimaryButton onTap={() => answer(true)}>确认提现</PrimaryButton>
    </div>
  )
}
