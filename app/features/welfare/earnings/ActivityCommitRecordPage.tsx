import question from '../../../ui/icons/question.svg'
import { LayoutStyle } from '../../../ui/LayoutStyle'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { openContactUsPage } from '../../../ui/openContactUsPage'
import { TapGuard } from '../../../ui/TapGuard'
import styles from './ActivityCommitRecordPage.module.css'
import type { ActivityCommitRecordViewModel } from './ActivityCommitRecordViewModel'
import { submitTime } from './activityDialogs'
import { RecordCard, RecordList } from './RecordList'

export function ActivityCommitRecordPage({ viewModel }: { viewModel: ActivityCommitRecordViewModel }) {
  return (
    <LoadStatePageScaffold
      title="提交记录"
      layout={LayoutStyle.custom}
      bodyTop={104}
      actions={
        <TapGuard className={styles.question} aria-label="联系客服" onTap={openContactUsPage}>
          <img src={question} alt="" width={24} height={24} />
        </TapGuard>
      }
    >
      <RecordList emptyText="暂无提交记录">
        {viewModel.records.map((record, index) => {
          const action = viewModel.actionOf(record)
          const { label, color, action: actionText } = record.status
          return (
            <RecordCard
              // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes, and submissions have no ids
              key={index}
              title={record.name}
              titleStyle="medium15_333333"
              details={submitTime(record)}
              onTap={action}
            >
              <div className={styles.status}>
                <p style={{ color }}>{label}</p>
                {action && <p>{actionText}</p>}
              </div>
            </RecordCard>
          )
        })}
      </RecordList>
    </LoadStatePageScaffold>
  )
}
