import { useState } from 'react'
import { amountText, centsOfYuan, yuanText } from '../../../core/amounts'
import { trackEvent } from '../../../core/analytics'
import { getOnlineConfig } from '../../../core/onlineConfig'
import { openUrl } from '../../../host/urlLauncher'
import { PrimaryButton, SecondaryButton } from '../../../ui/buttons'
import { NumberKeypad } from '../../../ui/keypad/NumberKeypad'
import { TapGuard } from '../../../ui/TapGuard'
import { showToast } from '../../../ui/toast'
import { useObservable } from '../../../ui/useObservable'
import { bookCurrency } from '../../book/bookCurrency'
import styles from './DepositDialog.module.css'
import { type PartnerAction, PeriodSheet, type PeriodSheetProps, showPeriodSheet } from './PeriodSheet'

interface Deposit {
  /** cents; 0 for what the plan asks for */
  amount: number
  /** Where the money was put. */
  from: string
}

interface Props extends PeriodSheetProps {
  /** cents */
  planned: number
  /** The amount is left to the person. */
  isFreePlan: boolean
  /** cents that were typed before */
  entered?: number | undefined
}

export const showDepositDialog = (props: Props) =>
  showPeriodSheet<Deposit | PartnerAction>((close) => <DepositDialog {...props} close={close} />)

/** The app of the pocket, within Alipay. */
const pocketLink = () => `alipay://platformapi/startapp?appId=${getOnlineConfig('alipay_pocket_app', '')}`

function DepositDialog(props: Props & { close(answer?: Deposit | PartnerAction): void }) {
  const { planned, isFreePlan, entered, isSelf, close } = props
  const currency = useObservable(bookCurrency)
  const [keypadShown, setKeypadShown] = useState(false)
  const [enteredAmount, setEnteredAmount] = useState(entered ? yuanText(entered) : '')

  const record = async (place: string, from: string, isReady: () => Promise<boolean>) => {
    trackEvent('saving_ck', { [isSelf ? 'deposit' : 'deposit_help']: place })
    const amount = centsOfYuan(Number(enteredAmount))
    if (isFreePlan && amount < 1) return showToast('请输入有效的金额')
    if (await isReady()) close({ amount, from })
  }
  const openPocket = async () => {
    const isOpen = await openUrl(pocketLink()).catch(() => false)
    if (!isOpen) showToast('请先安装并登录支付宝。')
    return isOpen
  }
  const confirm = (value: string) => {
    setEnteredAmount(value)
    setKeypadShown(false)
  }
  return (
    <PeriodSheet {...props} title={isFreePlan ? '输入本次存入金额' : '存入金额'} isTitleBelow>
      {isFreePlan ? (
        <TapGuard
          className={`${styles.amount} dinproM28_333333`}
          aria-label="金额"
          onTap={() => setKeypadShown(true)}
        >
          {currency}
          {enteredAmount}
          <i />
        </TapGuard>
      ) : (
        <p className={`${styles.amount} dinproM28_333333`}>{amountText(planned)}</p>
      )}
      {keypadShown ? (
        <div className={styles.keypad}>
          <NumberKeypad
            initialText={enteredAmount}
            calculatorOption
            onChange={setEnteredAmount}
            onConfirm={confirm}
          />
        </div>
      ) : (
        <div className={styles.ways}>
          <PrimaryButton onTap={() => record('小荷包', '小荷包', openPocket)}>
            记录支付宝小荷包存入
          </PrimaryButton>
          <SecondaryButton onTap={() => record('其他账户', '手动存入', async () => true)}>
            记录其他账户存入
          </SecondaryButton>
        </div>
      )}
    </PeriodSheet>
  )
}
