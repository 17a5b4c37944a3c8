import type { AssetAccountModel } from '../../../shared/records/asset'
import { ValueNotifier } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { dismissOverlay, showOverlay } from '../../ui/overlay'
import { LoadFailedNotice } from '../../ui/PictureNotice'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import { FlowSkeleton } from '../bill/list/FlowSkeleton'
import styles from './AccountPickerDialog.module.css'
import { AssetAccountRow } from './AssetAccountRow'
import { assetAccountsController } from './AssetAccountsController'
import { AssetEmptyView } from './AssetEmptyView'

interface Options {
  /** Given nothing when the chosen account was tapped away. */
  onPick(account: AssetAccountModel | null): void
  currentAccountId: number | null
  title?: string
  /** A tap chooses or clears, and counts once the dialog has closed. Otherwise it picks and closes at once. */
  toggleMode?: boolean
}

const tag = 'account_dialog'

/** Chooses one of the person's accounts. Closed without a tap it changes nothing. */
export async function showAccountPickerDialog(options: Options): Promise<void> {
  const { onPick, currentAccountId, title = '选择关联账户', toggleMode = true } = options
  const chosenId = new ValueNotifier(currentAccountId)
  let isTapped = false
  const tap = (account: AssetAccountModel) => {
    if (!toggleMode) {
      onPick(account)
      return dismissOverlay(tag)
    }
    isTapped = true
    chosenId.value = account.id === chosenId.value ? null : account.id
  }
  await showOverlay(<AccountPickerDialog title={title} chosenId={chosenId} onTap={tap} />, {
    tag,
    align: 'bottom',
  })
  const { accounts } = assetAccountsController()
  if (isTapped) onPick(accounts.items.find(({ id }) => id === chosenId.value) ?? null)
}

interface Props {
  title: string
  chosenId: ValueNotifier<number | null>
  onTap(account: AssetAccountModel): void
}

function AccountPickerDialog({ title, chosenId, onTap }: Props) {
  const controller = assetAccountsController()
  const accounts = useObservable(controller.accounts)
  const loadState = useObservable(controller.loadState)
  const chosen = useObservable(chosenId)
  const addAccount = () => {
    dismissOverlay(tag)
    void appRouter().push('/asset/account_add', { from: '记一笔-添加账户' })
  }
  return (
    <section className={styles.sheet} aria-label={title}>
      <header>
        <h2 className="medium17_333333">{title}</h2>
        <TapGuard className="medium14_333333" onTap={addAccount}>
          <span>添加</span>
        </TapGuard>
      </header>
      <div className={styles.accounts}>
        {accounts.map((account) => (
          <AssetAccountRow
            key={account.id}
            account={account}
            isChosen={account.id === chosen}
            onTap={() => onTap(account)}
          />
        ))}
        {accounts.length === 0 && loadState === 'done' && <AssetEmptyView top={48} />}
        {loadState === 'loading' && <FlowSkeleton />}
        {loadState === 'error' && <LoadFailedNotice onRetry={() => controller.fetchAssetAccounts()} />}
      </div>
    </section>
  )
}
