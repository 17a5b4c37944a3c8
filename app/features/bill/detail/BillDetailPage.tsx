import {
  type BillFlowModel,
  FlowType,
  flowTypeFromValue,
  isAssetEntry,
} from '../../../../shared/records/bill'
import { PrimaryButton } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import settings from '../../../ui/icons/settings.svg'
import mascot from '../../../ui/pictures/mascot.svg'
import networkLost from '../../../ui/pictures/network-lost.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import styles from './BillDetailPage.module.css'
import type { BillDetailViewModel } from './BillDetailViewModel'
import { BillFieldCards, SavingRecordCard } from './BillFieldCards'
import { BillOwnerHeader } from './BillOwnerHeader'
import { CommentBar } from './CommentBar'
import { CommentCard } from './CommentCard'

export function BillDetailPage({ viewModel }: { viewModel: BillDetailViewModel }) {
  useObservable(viewModel)
  const bill = viewModel.bill.valueOrNull
  // What has only moved an account is seen by its owner alone: nobody would read a comment.
  const isTalkedAbout = bill && !isAssetEntry(bill)
  const isMissing = viewModel.loadState.value === 'error' && !bill
  return (
    <TitledPageScaffold
      title="账单详情"
      actions={bill && <ActionButton viewModel={viewModel} />}
      footer={isTalkedAbout && <CommentBar viewModel={viewModel} />}
      loadState={bill || isMissing ? 'done' : 'loading'}
    >
      {bill && <BillDetail bill={bill} viewModel={viewModel} />}
      {isMissing && (
        <div className={styles.missing}>
          <img src={networkLost} alt="" height={118} />
          <p className="regular14_999999">账单没有找到，可能已经被删除了~</p>
          <PrimaryButton onTap={() => viewModel.fetchBillDetail({ isAsked: true })}>重新加载</PrimaryButton>
        </div>
      )}
    </TitledPageScaffold>
  )
}

function ActionButton({ viewModel }: { viewModel: BillDetailViewModel }) {
  return (
    <TapGuard className={styles.action} aria-label="更多操作" onTap={() => viewModel.showBillDetailActions()}>
      <img src={settings} alt="" width={24} height={24} />
    </TapGuard>
  )
}

function BillDetail({ bill, viewModel }: { bill: BillFlowModel; viewModel: BillDetailViewModel }) {
  const isSaving = flowTypeFromValue(bill.flow_type) === FlowType.store
  return (
    <div className={classes(styles.detail, !isSaving && styles.bookkept)}>
      <BillOwnerHeader bill={bill} />
      {isSaving ? (
        <SavingRecordCard bill={bill} />
      ) : (
        <BillFieldCards bill={bill} onPhotoTap={(index) => viewModel.openPhotos(index)} />
      )}
      {!isAssetEntry(bill) && <CommentCard bill={bill} viewModel={viewModel} />}
      <img src={mascot} alt="" width={96} className={styles.end} />
    </div>
  )
}
