import { FlowType } from '../../../shared/records/bill'
import { formatSignedAmount } from '../../core/amounts'
import { PrimaryButton, ShadowCard } from '../../ui/buttons'
import arrow from '../../ui/icons/arrow-down-small.svg'
import settings from '../../ui/icons/settings.svg'
import { LoadStatePageScaffold } from '../../ui/LoadStatePageScaffold'
import { LoadFailedNotice } from '../../ui/PictureNotice'
import { RoundedImage } from '../../ui/pictures'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import { fromAccount } from '../bill/detail/openBillDetail'
import { DailyFlowListView } from '../bill/list/DailyFlowListView'
import { DayTotalBadges } from '../bill/list/DayFlowHeader'
import { FlowSkeleton } from '../bill/list/FlowSkeleton'
import { bookMonthLabel } from '../book/bookMonths'
import styles from './AssetDetailPage.module.css'
import type { AssetDetailVM } from './AssetDetailVM'
import { AssetEmptyView } from './AssetEmptyView'

const kinds = [FlowType.expense, FlowType.income]

export function AssetDetailPage({ viewModel }: { viewModel: AssetDetailVM }) {
  useObservable(viewModel)
  const days = viewModel.dayGroups.items
  return (
    <LoadStatePageScaffold
      title="资产账户"
      actions={
        <TapGuard className={styles.actions} aria-label="更多操作" onTap={() => viewModel.showActions()}>
          <img src={settings} alt="" width={24} height={24} />
        </TapGuard>
      }
    >
      <div className={styles.history}>
        <DailyFlowListView
          days={days}
          source={fromAccount}
          gapAbove
          header={<AssetHeader viewModel={viewModel} />}
          footer={days.length === 0 && <NoEntries viewModel={viewModel} />}
          dayHeaderTrailing={(day) => <DayTotalBadges day={day} kinds={kinds} />}
        />
      </div>
      <footer className={styles.footer}>
        <PrimaryButton onTap={() => viewModel.openAssetTransfer()}>转账</PrimaryButton>
        <PrimaryButton onTap={() => viewModel.openAssetBillEditor()}>记一笔</PrimaryButton>
      </footer>
    </LoadStatePageScaffold>
  )
}

function NoEntries({ viewModel }: { viewModel: AssetDetailVM }) {
  if (viewModel.loadState.value === 'done') return <AssetEmptyView top={84} />
  if (viewModel.loadState.value === 'loading') return <FlowSkeleton />
  return <LoadFailedNotice onRetry={() => viewModel.retry()} />
}

function AssetHeader({ viewModel }: { viewModel: AssetDetailVM }) {
  const { icon, name, balance } = viewModel.account.value
  const { monthIncome: income, monthExpense: expense } = viewModel
  return (
    <>
      <ShadowCard className={styles.card}>
        <h2 className="medium14_333333">
          <RoundedImage source={icon} width={24} />
          {name}
        </h2>
        <p className="regular15_333333">账户余额</p>
        <output className="dinproM25_333333" aria-label="账户余额">
          {formatSignedAmount(balance ?? 0, { showPlus: false })}
        </output>
      </ShadowCard>
      <div className={styles.month}>
        <TapGuard className="medium15_333333" onTap={() => viewModel.pickAssetMonth()}>
          {bookMonthLabel(viewModel.month.value)}
          <img src={arrow} alt="" width={10} height={8} />
        </TapGuard>
        <DayTotalBadges day={{ income, expense, store: 0 }} kinds={kinds} />
      </div>
    </>
  )
}
