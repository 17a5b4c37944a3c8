import type { VaultListModel } from '../../../shared/records/vault'
import { topRoutePage } from '../../core/router'
import { PrimaryButton } from '../../ui/buttons'
import { Emoji } from '../../ui/Emoji'
import plus from '../../ui/icons/plus.svg'
import vault from '../../ui/pictures/vault.svg'
import { TapGuard } from '../../ui/TapGuard'
import { useOwnViewModel } from '../../ui/useOwnViewModel'
import { VaultNotifyGuide } from '../notice/prompts/notifyGuides'
import { NotifySetVM } from '../notice/settings/NotifySetVM'
import { openNewVault } from './openVault'
import styles from './VaultList.module.css'
import { VaultListCard } from './VaultListCard'
import { VaultRestartBtn } from './VaultRestartBtn'

const add = () => openNewVault('存钱tab按钮')

/** The vaults of the two; whoever sees none learns what they are for. */
export function VaultList({ vaults }: { vaults: VaultListModel }) {
  const { list, latest_finished_plan } = vaults
  const notifySettings = useOwnViewModel(() => new NotifySetVM({ page: topRoutePage() }))
  if (!list?.length) return <VaultPromotion />
  return (
    <div className={styles.list}>
      {latest_finished_plan && <VaultRestartBtn latest={latest_finished_plan} />}
      {list.map((vault) => (
        <VaultListCard key={vault.id} vault={vault} />
      ))}
      <div>
        <VaultNotifyGuide viewModel={notifySettings} />
        <TapGuard className={styles.add} onTap={add}>
          <img src={plus} alt="" width={20} height={20} />
          新建小金库
        </TapGuard>
      </div>
    </div>
  )
}

function VaultPromotion() {
  return (
    <section className={styles.promotion}>
      <img src={vault} alt="" width={210} height={140} />
      <ul className="medium14_333333">
        <li>
          <Emoji emoji="💡" size={20} />
          联动支付宝，安全实现真实攒钱
        </li>
        <li>
          <Emoji emoji="💰" size={20} />
          每天存一杯奶茶，十年喜提一辆车
        </li>
      </ul>
      <PrimaryButton className={styles.start} onTap={add}>
        新建小金库
      </PrimaryButton>
    </section>
  )
}
