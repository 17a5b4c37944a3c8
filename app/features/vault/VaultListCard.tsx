import type { VaultModel } from '../../../shared/records/vault'
import { CoverCard, useSeenCover } from '../../ui/CoverCard'
import { ProfileAvatar } from '../../ui/pictures'
import { userService } from '../account/UserService'
import { openVaultDetail } from './openVault'
import styles from './VaultListCard.module.css'
import { vaultAmount } from './vaultPlans'

export function VaultListCard({ vault }: { vault: VaultModel }) {
  return (
    <CoverCard
      {...useSeenCover(vault.cover)}
      height={143}
      className={styles.card}
      onTap={() => openVaultDetail(vault)}
    >
      <h2 className={styles.name}>{vault.name}</h2>
      <p className={styles.balance}>{vaultAmount(vault.balance)}</p>
      <div className={styles.owner}>
        <ProfileAvatar
          profile={userService().profileForUserId(vault.user_id)}
          size={32}
          borderWidth={1.5}
          borderColor="white"
        />
      </div>
    </CoverCard>
  )
}
