import { useRef } from 'react'
import type { ReportUnlockModel } from '../../../../shared/records/monthlyReport'
import { ReportAnalysisStatus } from '../../../../shared/records/reportAnalysisStatus'
import { ShadowCard } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import lock from '../../../ui/icons/lock.svg'
import nobody from '../../../ui/icons/nobody.svg'
import { ProfileAvatar } from '../../../ui/pictures'
import wordsHidden from '../../../ui/pictures/words-hidden.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { useSeen } from '../../../ui/useSeen'
import { userService } from '../../account/UserService'
import { showFewBillsDialog } from './FewBillsDialog'
import styles from './ReportCard.module.css'
import type { ReportListViewModel } from './ReportListViewModel'
import preview from './ReportPreview.module.css'
import { WordCloudView } from './WordCloudView'

interface Props {
  report: ReportUnlockModel
  viewModel: ReportListViewModel
}

const { creating, updating, failed } = ReportAnalysisStatus
const cloud = { width: 311, height: 173 }

/** A month: its report, or what it takes to have one. */
export function ReportCard({ report, viewModel }: Props) {
  const { year, month, is_open } = report
  const card = useRef<HTMLElement>(null)
  useSeen(card, () => viewModel.noteCardSeen(report))
  const content = (
    <>
      <header>
        <h2 className="dinproM17_333333">{`${year}.${month}`}</h2>
        {report.state === failed && (
          <span className={classes(styles.failure, 'regular13_999999')}>
            {is_open ? '更新失败，请重试' : '生成失败，请重试'}
          </span>
        )}
        <ReportStatus report={report} viewModel={viewModel} />
      </header>
      {is_open && <Titles report={report} />}
      <Preview report={report} />
    </>
  )
  return (
    <article ref={card}>
      <ShadowCard className={styles.card}>
        {is_open ? (
          <TapGuard className={styles.open} onTap={() => viewModel.openReportAnalysis(report)}>
            {content}
          </TapGuard>
        ) : (
          content
        )}
      </ShadowCard>
    </article>
  )
}

function ReportStatus({ report, viewModel }: Props) {
  if (report.is_open) return <span className="regular13_666666">查看 &gt;</span>
  if (report.state === creating) return <span className={styles.waiting}>生成中…</span>
  if (report.state === updating) return <span className={styles.waiting}>更新中…</span>
  return (
    <TapGuard
      className={classes(styles.create, !report.can_unlock && styles.locked)}
      onTap={() => (report.can_unlock ? viewModel.createReportFromCard(report) : showFewBillsDialog())}
    >
      生成报告
    </TapGuard>
  )
}

function Titles({ report }: { report: ReportUnlockModel }) {
  const users = userService()
  return (
    <div className={classes(styles.titles, 'regular13_333333')}>
      <ProfileAvatar profile={users.getUserInfo()} size={24} />
      <span className={styles.title}>{report.self_title}</span>
      <strong>VS</strong>
      <ProfileAvatar profile={users.getFriendInfo()} size={24}>
        <img src={nobody} alt="" width={24} height={24} />
      </ProfileAvatar>
      <span className={styles.title}>{report.other_title}</span>
    </div>
  )
}

function Preview({ report }: { report: ReportUnlockModel }) {
  const { year, month, is_open, state, can_unlock, unlock_tips, word_cloud } = report
  if (is_open)
    return (
      <WordCloudView
        words={word_cloud?.list ?? []}
        style="squareYellow"
        cacheKey={`${year}-${month}`}
        {...cloud}
      />
    )
  const isLocked = !can_unlock && state !== creating && state !== updating
  return (
    <div className={preview.preview} style={cloud}>
      <img
        src={wordsHidden}
        alt=""
        draggable={false}
        className={classes(isLocked && preview.faded)}
        {...cloud}
      />
      {isLocked && (
        <div className={preview.lock}>
          <img src={lock} alt="" />
          <p className="regular13_666666">{unlock_tips}</p>
        </div>
      )}
    </div>
  )
}
