import type { VaultModel } from '../../../shared/records/vault'
import { formatCompactAmount } from '../../core/amounts'
import { CoverCard } from '../../ui/CoverCard'
import { useCoverPalette } from '../../ui/coverPalette'
import { ProfileAvatar } from '../../ui/pictures'
import { userService } from '../account/UserService'
import { openVaultDetail } from './openVault'
import styles from './VaultListCard.module.css'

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
      <p className={styles.balance}>{formatCompactAmount(vault.balance / 100)}</p>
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
