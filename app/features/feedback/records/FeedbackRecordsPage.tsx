import { formatDate, secondPattern } from '../../../../shared/dates'
import {
  BugStatus,
  bugStatusOf,
  type FeedbackRecordModel,
  type FeedbackReplyModel,
  type FeedbackResourceModel,
  SubmitType,
  submitTypeOf,
} from '../../../../shared/records/feedback'
import { packageText } from '../../../core/texts/packageTexts'
import { EmptyStateView } from '../../../ui/PictureNotice'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import { SopImageThumb } from '../SopImageThumb'
import thumbs from '../SopImageThumb.module.css'
import styles from './FeedbackRecordsPage.module.css'
import type { FeedbackRecordsViewModel } from './FeedbackRecordsViewModel'

/** What somebody has sent, how far it is, and what was said to it. */
export function FeedbackRecordsPage({ viewModel }: { viewModel: FeedbackRecordsViewModel }) {
  useObservable(viewModel)
  const { loadState, records } = viewModel
  return (
    <TitledPageScaffold
      title={packageText('mx_sop', 'sopReocrd')}
      loadState={loadState.value}
      onRetry={() => viewModel.load()}
    >
      {records.value.length === 0 && (
        <div className={styles.nothing}>
          <EmptyStateView text={packageText('mx_sop', 'sopNoSuggests')} />
        </div>
      )}
      {records.value.map((record, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the list is replaced as a whole
        <RecordCard key={index} record={record} />
      ))}
    </TitledPageScaffold>
  )
}

function RecordCard({ record }: { record: FeedbackRecordModel }) {
  const isBug = submitTypeOf(record.feedback_type) === SubmitType.bug
  const isDone = bugStatusOf(record.status) === BugStatus.conmpleted
  return (
    <article className={styles.card}>
      <span className={styles.badge}>
        {packageText('mx_sop', isBug ? 'sopReportBug' : 'sopSuggestionFeedback')}
      </span>
      {record.date && <p>{packageText('mx_sop', 'sopBugTimesLabel', record.date)}</p>}
      {record.category && isBug && <p>{packageText('mx_sop', 'sopBugTypeLabel', record.category)}</p>}
      <p>
        {packageText('mx_sop', isBug ? 'sopDescribtion' : 'sopCountQuesitonAndSuggest')}：
        <span className={styles.written}>{record.desc}</span>
      </p>
      <Resources resources={record.resources} />
      <p>
        {packageText('mx_sop', 'sopSubmitTime')}
        {record.created_at.slice(0, 16).replace('T', ' ')}
      </p>
      {isBug && (
        <p>
          {packageText('mx_sop', 'sopBugProgress')}
          {packageText('mx_sop', isDone ? 'sopFixComplete' : 'sopFixing')}
        </p>
      )}
      {record.reply && <hr />}
      {record.reply?.map((reply, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: as above
        <Reply key={index} reply={reply} />
      ))}
    </article>
  )
}

function Reply({ reply: { text, created_at, resources } }: { reply: FeedbackReplyModel }) {
  const moment = `${formatDate(created_at, secondPattern)}.${String(created_at.getMilliseconds()).padStart(3, '0')}`
  return (
    <section className={styles.reply}>
      <h2>
        {packageText('mx_sop', 'sopEgReply')}（{moment}）
      </h2>
      <p>{text}</p>
      <Resources resources={resources} />
    </section>
  )
}

function Resources({ resources }: { resources: readonly FeedbackResourceModel[] }) {
  if (resources.length === 0) return null
  return (
    <div className={thumbs.grid}>
      {resources.map((resource, index) => (
        <SopImageThumb key={resource.url} media={resource} label={`${index + 1}`} />
      ))}
    </div>
  )
}
