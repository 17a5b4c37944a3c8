import { ShadowCard } from '../../../ui/buttons'
import next from '../../../ui/icons/next.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import { StartImportButton } from './BillImportPage'
import styles from './FileImportPage.module.css'
import type { ImportSelectViewModel } from './ImportSelectViewModel'
import { PickedFileRow } from './PickedFileRow'
import { SourceChoice } from './SourceChoice'

/** The import page in another order: first the file, then where it comes from. */
export function FileImportPage({ viewModel }: { viewModel: ImportSelectViewModel }) {
  useObservable(viewModel)
  return (
    <TitledPageScaffold title="文件导入" footer={<StartImportButton viewModel={viewModel} />}>
      <h2 className={`${styles.heading} medium17_333333`}>导入方式</h2>
      <ShadowCard className={styles.file}>
        {viewModel.pickedFile.value ? (
          <PickedFileRow viewModel={viewModel} />
        ) : (
          <TapGuard className={styles.choose} onTap={() => viewModel.pickImportFile()}>
            点击导入文件
            <img src={next} alt="" width={16} height={16} />
          </TapGuard>
        )}
      </ShadowCard>
      <h2 className={`${styles.heading} medium17_333333`}>导入来源</h2>
      <SourceChoice className={styles.sources} viewModel={viewModel} />
    </TitledPageScaffold>
  )
}
