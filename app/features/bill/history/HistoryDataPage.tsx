import { PillButton } from '../../../ui/buttons'
import { Carousel } from '../../../ui/Carousel'
import question from '../../../ui/icons/question.svg'
import nothingThere from '../../../ui/pictures/empty-state.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import styles from './HistoryDataPage.module.css'
import { showHistoryImportNotice } from './HistoryImportNoticeDialog'
import type { HistoryImportViewModel } from './HistoryImportViewModel'
import { MatchHistoryCard } from './MatchHistoryCard'

export function HistoryDataPage({ viewModel }: { viewModel: HistoryImportViewModel }) {
  useObservable(viewModel)
  const { histories, flowCount } = viewModel
  const help = (
    <TapGuard aria-label="历史数据导入说明" onTap={showHistoryImportNotice}>
      <img src={question} alt="" width={24} height={24} />
    </TapGuard>
  )
  const importButton = (
    <div className={styles.footer}>
      <PillButton
        onTap={() => viewModel.onHistoryImportTap()}
        {...(flowCount === 0 && { color: 'var(--line)', className: styles.nothing })}
      >
        导入数据
      </PillButton>
    </div>
  )
  return (
    <TitledPageScaffold
      title="历史数据"
      actions={help}
      loadState={viewModel.loadState.value}
      onRetry={() => viewModel.loadMatchHistories({ isAsked: true })}
      footer={histories.length > 0 && importButton}
    >
      {histories.length === 0 ? (
        <div className={styles.empty}>
          <img src={nothingThere} alt="" />
          <p className="regular15_999999">该账号暂无历史匹配记录</p>
        </div>
      ) : (
        <>
          <p className={`${styles.total} regular15_333333`}>你一共有{histories.length}段匹配历史记录</p>
          <div className={styles.pages}>
            <Carousel
              hasEnds
              items={histories.items}
              position={viewModel.index.value}
              onTurn={(index) => viewModel.selectHistoryRange(index)}
              turnTime={300}
              label="匹配历史记录"
              className={styles.carousel}
            >
              {(history) => <MatchHistoryCard history={history} />}
            </Carousel>
          </div>
          <p className={`${styles.count} regular14_333333`} role="status">
            共检测到{flowCount}笔流水
          </p>
        </>
      )}
    </TitledPageScaffold>
  )
}
