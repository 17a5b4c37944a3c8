import { formatSignedAmount } from '../../core/amounts'
import { appRouter } from '../../core/router'
import { BottomButtonBar } from '../../ui/buttons'
import { ReorderList } from '../../ui/ReorderList'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import { useObservable } from '../../ui/useObservable'
import { AssetAccountRow } from './AssetAccountRow'
import { AssetEmptyView } from './AssetEmptyView'
import type { AssetListVM } from './AssetListVM'
import styles from './AssetManagePage.module.css'

export function AssetManagePage({ viewModel }: { viewModel: AssetListVM }) {
  const accounts = useObservable(viewModel.accounts)
  const netAssets = useObservable(viewModel.netAssets)
  return (
    <TitledPageScaffold
      title="资产管理"
      bodyTop={99}
      loadState={useObservable(viewModel.loadState)}
      onRetry={() => viewModel.retry()}
      footer={<BottomButtonBar onTap={() => viewModel.openAssetEditorForAdd()}>添加账户</BottomButtonBar>}
    >
      <section className={styles.total} aria-label="净资产">
        <h2 className="medium14_333333">净资产</h2>
        <output className="dinproM25_333333">{formatSignedAmount(netAssets, { showPlus: false })}</output>
      </section>
      <h2 className="medium15_333333">资产账户</h2>
      <div className={styles.accounts}>
        <ReorderList
          items={accounts}
          keyOf={(account) => account.id ?? 0}
          onMove={(from, to) => viewModel.moveAssetAccount(from, to)}
        >
          {(account) => (
            <div className={styles.account}>
              <AssetAccountRow
                isRaised
                account={account}
                onTap={() => appRouter().push('/asset/detail', { itemInfo: account })}
              />
            </div>
          )}
        </ReorderList>
      </div>
      {accounts.length === 0 && <AssetEmptyView top={84} />}
    </TitledPageScaffold>
  )
}
