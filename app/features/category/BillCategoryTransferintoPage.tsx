import { BottomButtonBar, ShadowCard } from '../../ui/buttons'
import { classes } from '../../ui/classes'
import { LoadStatePageScaffold } from '../../ui/LoadStatePageScaffold'
import { EmptyStateView } from '../../ui/PictureNotice'
import { bottomSafeInset } from '../../ui/screen'
import { useObservable } from '../../ui/useObservable'
import styles from './BillCategoryTransferintoPage.module.css'
import type { BillCategoryTransferintoViewModel } from './BillCategoryTransferintoViewModel'
import { CategoryPickerGrid } from './CategoryPickerGrid'

export function BillCategoryTransferintoPage({
  viewModel,
}: {
  viewModel: BillCategoryTransferintoViewModel
}) {
  const chosen = useObservable(viewModel.chosen)
  return (
    <LoadStatePageScaffold title="选择转入类目">
      <div className={styles.body}>
        {viewModel.candidates.length === 0 ? (
          <EmptyStateView text="没有可以转入的类目" />
        ) : (
          <ShadowCard className={styles.card}>
            <CategoryPickerGrid
              categories={viewModel.candidates}
              selectedCategoryId={chosen?.id ?? 0}
              onCategoryPicked={(category) => {
                viewModel.chosen.value = category
              }}
            />
          </ShadowCard>
        )}
      </div>
      <div className={classes(!chosen && styles.waiting)}>
        <BottomButtonBar gap={bottomSafeInset() + 12} onTap={() => viewModel.confirm()}>
          确认转移
        </BottomButtonBar>
      </div>
    </LoadStatePageScaffold>
  )
}
