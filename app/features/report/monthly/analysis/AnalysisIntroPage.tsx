import type { UserProfileModel } from '../../../../../shared/records/user'
import { PrimaryButton, RoundBackButton } from '../../../../ui/buttons'
import { classes } from '../../../../ui/classes'
import heartPicture from '../../../../ui/icons/heart.svg'
import { ProfileAvatar } from '../../../../ui/pictures'
import { TapGuard } from '../../../../ui/TapGuard'
import { useObservable } from '../../../../ui/useObservable'
import { userService } from '../../../account/UserService'
import { WordCloudView } from '../WordCloudView'
import styles from './AnalysisIntroPage.module.css'
import type { AnalysisIntroViewModel } from './AnalysisIntroViewModel'
import { AnimatedSlideInItem, FadeInItem } from './AnimatedSlideInItem'
import { FittedTitleText } from './FittedTitleText'
import { ReportAnalysisPageFrame } from './ReportAnalysisPageFrame'

export function AnalysisIntroPage({ viewModel }: { viewModel: AnalysisIntroViewModel }) {
  const { report, flowLine, wordCloud, titleHeading, features, finished } = viewModel
  const ground = useObservable(titleHeading) && styles.grey
  return (
    <ReportAnalysisPageFrame viewModel={viewModel}>
      <div className={styles.back}>
        <RoundBackButton />
      </div>
      <div ref={viewModel.column} className={styles.column}>
        <AnimatedSlideInItem by={flowLine} className={classes(styles.flowLine, 'medium15_333333')}>
          {report.month}月共记了<strong className="figure">{report.part_1.flow_count}</strong>条流水
        </AnimatedSlideInItem>
        <AnimatedSlideInItem by={wordCloud} className={styles.cloud}>
          <WordCloudView
            words={report.part_1.word_cloud?.list ?? []}
            style="cloudYellow"
            width={307}
            height={207}
          />
        </AnimatedSlideInItem>
        <section className={classes(styles.section, ground)}>
          <AnimatedSlideInItem by={titleHeading}>
            <h1 className={classes(styles.heading, 'medium17_333333')}>竟然获得了称号！</h1>
          </AnimatedSlideInItem>
          <Titles viewModel={viewModel} />
          <ul className={styles.features}>
            {features.map(({ text, chip }, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: the features of a report stay as they are
              <li key={index}>
                <AnimatedSlideInItem by={chip} className={classes(styles.feature, 'regular14_333333')}>
                  {text}
                </AnimatedSlideInItem>
              </li>
            ))}
          </ul>
        </section>
      </div>
      <div className={classes(ground)}>
        <FadeInItem by={finished} className={styles.buttons}>
          <PrimaryButton onTap={() => viewModel.guardedTap(viewModel.onNext)}>AI深度分析账单</PrimaryButton>
          {report.can_update && (
            <TapGuard
              className={classes(styles.update, 'regular14_999999')}
              onTap={() => viewModel.guardedTap(() => viewModel.updateReport())}
            >
              更新报告数据
            </TapGuard>
          )}
        </FadeInItem>
      </div>
    </ReportAnalysisPageFrame>
  )
}

function Titles({ viewModel: { report, titleCards, heart } }: { viewModel: AnalysisIntroViewModel }) {
  const users = userService()
  const { self_title, other_title } = report.part_1
  return (
    <AnimatedSlideInItem by={titleCards} className={styles.titles}>
      <TitleCard profile={users.getUserInfo()} title={self_title} />
      {users.isMatched() && (
        <>
          <TitleCard profile={users.getFriendInfo()} title={other_title} />
          <AnimatedSlideInItem by={heart} className={styles.heart}>
            <img src={heartPicture} alt="" width={32} height={32} />
          </AnimatedSlideInItem>
        </>
      )}
    </AnimatedSlideInItem>
  )
}

function TitleCard({ profile, title }: { profile: UserProfileModel | null; title: string }) {
  return (
    <div className={styles.titleCard}>
      <ProfileAvatar profile={profile} size={48} borderWidth={2} borderColor="white" />
      <p className="medium14_333333">{profile?.nickname}</p>
      <p className={styles.title}>
        <FittedTitleText>{title}</FittedTitleText>
      </p>
    </div>
  )
}
