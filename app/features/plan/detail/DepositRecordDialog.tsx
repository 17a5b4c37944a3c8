import { dottedDay } from '../../../../shared/dates'
import type { PlanDepositModel } from '../../../../shared/records/plan'
import { amountText } from '../../../core/amounts'
import { SecondaryButton } from '../../../ui/buttons'
import { useObservable } from '../../../ui/useObservable'
import { userService } from '../../account/UserService'
import { bookCurrency } from '../../book/bookCurrency'
import styles from './DepositRecordDialog.module.css'
import { type PartnerAction, PeriodSheet, type PeriodSheetProps, showPeriodSheet } from './PeriodSheet'

interface Props extends PeriodSheetProps {
  deposit: PlanDepositModel
  /** Of its period. */
  index: number
}

type Answer = PartnerAction | 'cancel'

/** What was saved in a period. It may be taken back. */
export const showDepositRecordDialog = (props: Props) =>
  showPeriodSheet<Answer>((close) => <DepositRecordDialog {...props} close={close} />)

function DepositRecordDialog(props: Props & { close(answer?: Answer): void }) {
  const { deposit, index, isSelf, close } = props
  useObservable(bookCurrency)
  const amount = amountText(deposit.amount ?? 0)
  return (
    <PeriodSheet {...props} title={`${isSelf ? '我' : '对方'}的存钱记录`} className={styles.record}>
      <div className={styles.deposit}>
        <div>
          <p className="medium15_333333">{dottedDay(deposit.date)}</p>
          <p className="regular13_999999">存钱第{index + 1}笔</p>
        </div>
        <p className="medium15_333333">
          已存<span className="figure">{amount}</span>
        </p>
      </div>
      <p className={`${styles.description} regular13_999999`}>
        {depositDescription(deposit, isSelf)}
        {amount}
      </p>
      <SecondaryButton className={isSelf ? styles.cancel : styles.help} onTap={() => close('cancel')}>
        {isSelf ? '取消存入' : '帮对方取消存入'}
      </SecondaryButton>
    </PeriodSheet>
  )
}

/** Who has recorded it, and when, up to the amount. */
export function depositDescription({ from, created_at }: PlanDepositModel, isSelf: boolean): string {
  const users = userService()
  const partner = users.getFriendInfo()
  const byPartner = partner !== null && from === partner.id
  const recorder = byPartner ? partner : users.getUserInfo()
  const isHelp = isSelf ? byPartner : users.isCurrentUserId(from)
  const ending = isHelp && !isSelf ? '\n存入' : '存入'
  return `${recorder?.nickname ?? ''}${isHelp ? '帮忙记录 ' : ' '}${dottedDay(created_at)}${ending}`
}
