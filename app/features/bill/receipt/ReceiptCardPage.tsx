import { PrimaryButton } from '../../../ui/buttons'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import type { DayReceiptViewModel } from './DayReceiptViewModel'
import styles from './ReceiptCardPage.module.css'
import { ReceiptView } from './ReceiptView'

export function ReceiptCardPage({ viewModel }: { viewModel: DayReceiptViewModel }) {
  return (
    <TitledPageScaffold
      title="我们的小票"
      footer={
        <div className={styles.buttons}>
          <PrimaryButton className={styles.save} onTap={() => viewModel.saveReceipt()}>
            保存到相册
          </PrimaryButton>
          <PrimaryButton onTap={() => viewModel.shareReceipt()}>分享小票</PrimaryButton>
        </div>
      }
    >
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: a keyboard must be able to scroll the receipt */}
      <div className={styles.card} tabIndex={0}>
        <ReceiptView viewModel={viewModel} />
      </div>
    </TitledPageScaffold>
  )
}
