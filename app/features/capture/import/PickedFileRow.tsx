import file from '../../../ui/icons/bill-file.svg'
import close from '../../../ui/icons/close.svg'
import { TapGuard } from '../../../ui/TapGuard'
import type { ImportSelectViewModel } from './ImportSelectViewModel'
import styles from './PickedFileRow.module.css'

export function PickedFileRow({ viewModel }: { viewModel: ImportSelectViewModel }) {
  return (
    <div className={styles.row}>
      <img src={file} alt="" width={32} height={32} />
      <span className="regular14_333333">{viewModel.fileName}</span>
      <TapGuard aria-label="取消选择" onTap={() => viewModel.clearPickedFile()}>
        <img src={close} alt="" width={16} height={16} />
      </TapGuard>
    </div>
  )
}
