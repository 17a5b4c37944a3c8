import type { AssetAccountModel } from '../../../shared/records/asset'
import { formatSignedAmount } from '../../core/amounts'
import { classes } from '../../ui/classes'
import { RoundedImage } from '../../ui/pictures'
import { TapGuard } from '../../ui/TapGuard'
import styles from './AssetAccountRow.module.css'

interface Props {
  account: AssetAccountModel
  isChosen?: boolean
  /** A card of its own, not a choice on one. */
  isRaised?: boolean
  onTap(): unknown
}

/** An account and what lies in it. */
export function AssetAccountRow({ account, isChosen, isRaised, onTap }: Props) {
  return (
    <TapGuard
      className={classes(styles.row, isRaised && styles.raised, isChosen && styles.chosen)}
      aria-pressed={isChosen}
      onTap={onTap}
    >
      <RoundedImage source={account.icon} width={24} />
      <span className={`${styles.name} medium14_333333`}>{account.name}</span>
      <span className={`${styles.balance} medium15_333333`}>
        {formatSignedAmount(account.balance ?? 0, { showPlus: false })}
      </span>
    </TapGuard>
  )
}
