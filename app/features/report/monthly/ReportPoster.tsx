import type { Ref } from 'react'
import type { MonthlyReportModel } from '../../../../shared/records/monthlyReport'
import type { UserProfileModel } from '../../../../shared/records/user'
import { formatPosterAmount } from '../../../core/amounts'
import { RingChartView } from '../../../ui/drawings/RingChartView'
import { DirectionTrianglePainter } from '../../../ui/drawings/shapes'
import heart from '../../../ui/icons/heart.svg'
import { ThinDivider } from '../../../ui/marks'
import { PosterFooter } from '../../../ui/PosterFooter'
import { ProfileAvatar } from '../../../ui/pictures'
import { userService } from '../../account/UserService'
import styles from './ReportPoster.module.css'
import { shareOfCategories } from './shareOfCategories'
import { WordCloudView } from './WordCloudView'

interface Props {
  report: MonthlyReportModel
}

const shownFeatures = 3

export function ReportPoster({ report, ref }: Props & { ref: Ref<HTMLDivElement> }) {
  const { mergedFeatures, word_cloud } = report.part_1
  return (
    <div ref={ref} className={styles.poster}>
      <SummaryCard report={report} />
      <ul className={styles.features}>
        {mergedFeatures.slice(0, shownFeatures).map((feature, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the features of a report stay as they are
          <li key={index} className="regular14_333333">
            {feature}
          </li>
        ))}
      </ul>
      <WordCloudView words={word_cloud?.list ?? []} style="cloudWhite" width={335} height={198} snapshot />
      <PosterFooter slogan="两个人一起记账攒钱" />
    </div>
  )
}

function SummaryCard({ report }: Props) {
  const { month, expense, income, part_1, part_2 } = report
  const figures = [
    { label: '支出总金额', text: formatPosterAmount(Math.abs(expense)), className: styles.expense },
    { label: '收入总金额', text: formatPosterAmount(Math.abs(income)), className: styles.income },
    { label: '月记账笔数', text: `${part_1.flow_count}笔` },
  ]
  return (
    <section className={styles.summary}>
      <h1 className="medium17_333333">{month}月AI分析报告</h1>
      <div className={styles.card}>
        <People report={report} />
        <p className={`${styles.categories} regular13_666666`}>
          支出前三类目：{part_2.detail.map(({ amount_type_name }) => amount_type_name).join('、')}
        </p>
        <ThinDivider color="#e1e1e1" />
        <dl>
          {figures.map(({ label, text, className }) => (
            <div key={label}>
              <dt className="regular11_999999">{label}</dt>
              <dd className={className}>{text}</dd>
            </div>
          ))}
        </dl>
      </div>
      <ShareRing share={shareOfCategories(report)} />
      {part_2.desc && (
        <p className={`${styles.sticker} medium13_333333`}>
          {part_2.desc}
          <span>
            <DirectionTrianglePainter direction="down" width={10} height={6} color="#ddeefc" />
          </span>
        </p>
      )}
    </section>
  )
}

function People({ report: { part_1 } }: Props) {
  const users = userService()
  return (
    <div className={styles.people}>
      <Person profile={users.getUserInfo()} title={part_1.self_title} />
      {users.isMatched() && (
        <>
          <img src={heart} alt="" width={24} height={24} />
          <Person profile={users.getFriendInfo()} title={part_1.other_title} />
        </>
      )}
    </div>
  )
}

function Person({ profile, title }: { profile: UserProfileModel | null; title: string }) {
  return (
    <div className={styles.person}>
      <ProfileAvatar profile={profile} size={44} borderWidth={2} borderColor="white" />
      <p className="medium13_333333">{title}</p>
    </div>
  )
}

/** In percent. */
function ShareRing({ share }: { share: number }) {
  return (
    <div className={styles.ring}>
      <div>
        <RingChartView segments={[{ share: share / 100, color: '#8fc9f6' }]} strokeWidth={20} extent={0.67} />
        <strong className="figure">{share.toFixed(2)}%</strong>
        <span>前三类目占比</span>
      </div>
    </div>
  )
}
