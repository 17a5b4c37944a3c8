import { yuanText } from '../../core/amounts'
import { PrimaryButton } from '../../ui/buttons'
import { CloseButton } from '../../ui/CloseButton'
import { showOverlay } from '../../ui/overlay'
import coin from '../../ui/pictures/coin.svg'
import redPacket from '../../ui/pictures/red-packet.svg'
import { EarningHistoryTabType, wholeCoins } from './earnings/earnings'
import styles from './RewardReceiveDialog.module.css'

interface Reward {
  /** Cents, or hundredths of a coin. */
  amount: number
  type: EarningHistoryTabType
  /** Of the button; empty for none. */
  tag?: string
  showTag?: boolean
  title?: string
}

/** Tells of a reward that somebody has just got. Completes when it is closed. */
export function showRewardReceiveDialog(reward: Reward): Promise<void> {
  return showOverlay<void>((close) => <RewardReceiveDialog {...reward} close={close} />, {
    tag: 'reward_receive_dialog',
  })
}

function RewardReceiveDialog({
  amount,
  type,
  tag = '',
  showTag = tag !== '',
  title = '恭喜获得奖励',
  close,
}: Reward & { close(): void }) {
  const isCash = type === EarningHistoryTabType.cash
  return (
    <section className={styles.card} aria-label="获得奖励">
      <h2 className="medium14_333333">{title}</h2>
      <div className={styles.reward}>
        <img src={isCash ? redPacket : coin} alt="" width={48} height={48} />
        <p className="medium14_999999">
          {isCash ? '现金 ' : '金币 '}
          <strong>{`+${isCash ? `¥${yuanText(amount)}` : wholeCoins(amount)} `}</strong>
        </p>
      </div>
      <div className={styles.button}>
        <PrimaryButton style={{ fontSize: 14 }} onTap={close}>
          好的
        </PrimaryButton>
        {showTag && tag && <span className={styles.tag}>{tag}</span>}
      </div>
      <CloseButton className={styles.close} onTap={close} />
    </section>
  )
}
