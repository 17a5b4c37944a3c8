import { BillAnalysisState } from '../../../../shared/records/billChoices'
import { BottomButtonBar } from '../../../ui/buttons'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { DailyFlowListView } from '../../bill/list/DailyFlowListView'
import { foundHint } from '../foundHint'
import { showImageGallery } from './ImageGalleryDialog'
import styles from './OcrResultPage.module.css'
import type { OcrResultViewModel } from './OcrResultViewModel'

const { success, failed } = BillAnalysisState

/** The bills of screenshots, to be checked before they are saved. */
export function OcrResultPage({ viewModel }: { viewModel: OcrResultViewModel }) {
  useObservable(viewModel)
  const state = viewModel.resultState.value
  const hint = foundHint(viewModel.dayGroups.value, viewModel.leftOut.value)
  return (
    <LoadStatePageScaffold
      title="识别结果"
      onBack={() => viewModel.confirmLeaveResultPage()}
      loadState={state === success ? 'done' : state === failed ? 'error' : 'loading'}
      onRetry={() => viewModel.loadRecognitionResult()}
      actions={
        viewModel.jobImageUrls.length > 0 && (
          <TapGuard
            className={`${styles.pictures} medium13_666666`}
            onTap={() => showImageGallery(viewModel.jobImageUrls.items)}
          >
            查看原图
          </TapGuard>
        )
      }
    >
      <div className={styles.list}>
        <DailyFlowListView
          days={viewModel.dayGroups.value}
          source="识别结果"
          header={hint && <p className={`${styles.hint} regular13_999999`}>{hint}</p>}
          gapAbove
          markerColor="var(--yellow)"
          rowTapEnabled={false}
          selection={{
            isSelected: ({ isSelected }) => isSelected,
            onChange: (bill, isSelected) => viewModel.selectBill(bill, isSelected),
          }}
          onBillEdited={(edited) => viewModel.updateCandidateBill(edited)}
        />
      </div>
      <BottomButtonBar onTap={() => viewModel.tapImport()}>导入</BottomButtonBar>
    </LoadStatePageScaffold>
  )
}
