import { useState } from 'react'
import { FlowType } from '../../../../shared/records/bill'
import { ValueNotifier } from '../../../core/Observable'
import cancelIcon from '../../../ui/icons/sheet-close.svg'
import confirmIcon from '../../../ui/icons/sheet-confirm.svg'
import { dismissOverlay, showOverlay } from '../../../ui/overlay'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { BillIconsDialog } from '../../category/BillIconsDialog'
import styles from './ScheduledBillCategoryDialog.module.css'
import type { ScheduledBillEditViewModel } from './ScheduledBillEditViewModel'

const tag = 'bill_icons_dialog'

/** A tap on a category counts at once; the sheet stays for another one. */
export function showScheduledBillCategoryDialog(viewModel: ScheduledBillEditViewModel): void {
  void showOverlay(<ScheduledBillCategoryDialog viewModel={viewModel} />, { tag, align: 'bottom' })
}

function ScheduledBillCategoryDialog({ viewModel }: { viewModel: ScheduledBillEditViewModel }) {
  const { flow_type, amount_type_id } = useObservable(viewModel.rule)
  const [tabIndex] = useState(() => new ValueNotifier(flow_type === FlowType.income.value ? 1 : 0))
  const close = () => dismissOverlay(tag)
  return (
    <section className={styles.sheet} aria-label="类别">
      <BillIconsDialog
        tabIndex={tabIndex}
        selectedCategoryId={amount_type_id ?? 0}
        onSelect={(tab, category) => viewModel.takeCategory(tab, category)}
      />
      <TapGuard className={styles.cancel} onTap={close} aria-label="取消">
        <img src={cancelIcon} alt="" width={24} height={24} />
      </TapGuard>
      <TapGuard className={styles.confirm} onTap={close} aria-label="确定">
        <img src={confirmIcon} alt="" width={24} height={24} />
      </TapGuard>
    </section>
  )
}
