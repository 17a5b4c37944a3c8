import type { VaultModel } from '../../../shared/records/vault'
import { CoverCard } from '../../ui/CoverCard'
import { useCoverPalette } from '../../ui/coverPalette'
import { ProfileAvatar } from '../../ui/pictures'
import { userService } from '../account/UserService'
import { openVaultDetail } from './openVault'
import styles from './VaultListCard.module.css'
import { vaultAmount } from './vaultPlans'

export function VaultListCard({ vault }: { vault: VaultModel }) {
  const palette = useCoverPalette(vault.cover)
  return (
    <CoverCard
      cover={vault.cover}
      palette={palette}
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
