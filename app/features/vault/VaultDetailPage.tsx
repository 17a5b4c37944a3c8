import { cashText } from '../../core/amounts'
import { RoundBackButton } from '../../ui/buttons'
import { classes } from '../../ui/classes'
import { useCoverPalette } from '../../ui/coverPalette'
import more from '../../ui/icons/more.svg'
import refresh from '../../ui/icons/refresh.svg'
import { ThinDivider } from '../../ui/marks'
import { ProfileAvatar, RoundedImage } from '../../ui/pictures'
import { ButtonTokens, showActionSheet } from '../../ui/sheets/ActionSheet'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import { userService } from '../account/UserService'
import { VaultAccountDetailsCard } from './VaultAccountDetailsCard'
import styles from './VaultDetailPage.module.css'
import type { VaultDetailViewModel } from './VaultDetailViewModel'
import { VaultPlanSection } from './VaultPlanSection'

export function VaultDetailPage({ viewModel }: { viewModel: VaultDetailViewModel }) {
  useObservable(viewModel)
  const { cover, isOwnVault, name } = viewModel
  const isLight = useCoverPalette(cover)?.isLight ?? true
  const { positive, negative } = ButtonTokens
  const showVaultMoreMenu = () =>
    showActionSheet([
      {
        label: <span className={`medium17_${positive.color}`}>编辑</span>,
        onTap: () => viewModel.editVault(),
      },
      {
        label: <span className={`medium17_${negative.color}`}>注销</span>,
        onTap: () => viewModel.deleteVault(),
      },
    ])
  return (
    <main className={styles.page} aria-label="小金库">
      <div className={styles.back}>
        <RoundBackButton />
      </div>
      <div className={classes(styles.header, isLight && styles.light)}>
        <RoundedImage source={cover} width={375} height={250} />
        <i />
        <h1>{name}</h1>
        {isOwnVault && (
          <TapGuard className={styles.more} onTap={showVaultMoreMenu} aria-label="更多">
            <img src={more} alt="" width={20} height={20} />
          </TapGuard>
        )}
      </div>
      <VaultCard viewModel={viewModel} />
      <VaultPlanSection viewModel={viewModel} />
    </main>
  )
}

function VaultCard({ viewModel }: { viewModel: VaultDetailViewModel }) {
  const { balance, isOwnVault, ownerId } = viewModel
  const owner = userService().profileForUserId(ownerId)
  return (
    <section className={styles.card}>
      <p className={classes(styles.owner, 'regular13_666666', !owner && styles.unknown)}>
        <ProfileAvatar profile={owner} size={24} borderWidth={1.5} borderColor="white" />
        <span>{owner?.nickname}的小金库</span>
      </p>
      <div className={styles.balance}>
        <h2 className="medium15_333333">小金库余额</h2>
        <span className="regular11_999999">支付宝为您提供账户安全保障</span>
        <p className={styles.amount}>
          <strong>{balance === null ? '—' : cashText(balance)}</strong>
          <TapGuard
            className={styles.refresh}
            onTap={() => viewModel.refreshVaultWithLoading()}
            aria-label="刷新"
          >
            <img src={refresh} alt="" width={16} height={16} />
          </TapGuard>
        </p>
        {isOwnVault && (
          <div className={styles.ways}>
            <TapGuard onTap={() => viewModel.openVaultDepositDialog()}>手动攒钱</TapGuard>
            <TapGuard onTap={() => viewModel.openVaultWithdrawDialog()}>手动取钱</TapGuard>
          </div>
        )}
        {isOwnVault && (
          <div className={styles.details}>
            <ThinDivider />
            <VaultAccountDetailsCard viewModel={viewModel} />
          </div>
        )}
      </div>
    </section>
  )
}
