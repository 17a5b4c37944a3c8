import { PrimaryButton } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import { Emoji, EmojiText } from '../../../ui/Emoji'
import { Fireworks } from '../../../ui/motion/Fireworks'
import mascot from '../../../ui/pictures/receipt-smiling.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { HighlightedBracketText } from '../detail/HighlightedBracketText'
import styles from './ExclusiveTaskPage.module.css'
import { type ExclusiveTaskViewModel, taskStages } from './ExclusiveTaskViewModel'
import { GuideFadeIn } from './GuideFadeIn'
import speech from './speech.module.css'

export function ExclusiveTaskPage({ viewModel }: { viewModel: ExclusiveTaskViewModel }) {
  const stage = useObservable(viewModel.stage)
  const reached = taskStages.slice(0, taskStages.indexOf(stage) + 1)
  const isOpen = stage === 'open'
  return (
    <section className={classes(styles.page, ...reached.map((one) => styles[one]))} aria-label="专属任务">
      <div className={styles.speech}>
        {isOpen && <Invitation />}
        {stage === 'praised' && (
          <p className={classes('medium14_333333', speech.bubble, styles.praise)}>
            <EmojiText text="👍第一步轻松拿下，" size={16} />
            <br />
            快点击按钮开始使用吧！
          </p>
        )}
        <GuideFadeIn delay={400} duration={300}>
          <img src={mascot} alt="" className={styles.mascot} />
        </GuideFadeIn>
      </div>
      <div className={styles.task}>
        <GuideFadeIn delay={4000} duration={400}>
          <TapGuard
            className={styles.card}
            disabled={reached.includes('folded')}
            onTap={() => viewModel.startExclusiveTask('记一笔')}
          >
            <GuideFadeIn delay={4900} duration={600} className={styles.chip}>
              <Emoji emoji="⭐" size={16} />
              我的第一个任务
            </GuideFadeIn>
            <GuideFadeIn delay={6300} duration={900} className={styles.words}>
              <span className="regular14_666666">
                <HighlightedBracketText>使用 [记一笔] ，记录一笔消费</HighlightedBracketText>
              </span>
              <span className="regular14_666666">开启计划的第一步吧～</span>
            </GuideFadeIn>
            <i className={styles.fill} />
          </TapGuard>
        </GuideFadeIn>
        <p className={styles.banner} aria-hidden={!reached.includes('unfolded')}>
          <EmojiText text="🎉第一步达成啦！真不错！" size={18} />
        </p>
      </div>
      {isOpen && (
        <GuideFadeIn delay={7600} duration={300} className={styles.button}>
          <PrimaryButton onTap={() => viewModel.startExclusiveTask('去完成')}>去完成</PrimaryButton>
        </GuideFadeIn>
      )}
      <Fireworks className={styles.fireworks} isStarted={reached.includes('unfolded')} />
    </section>
  )
}

function Invitation() {
  return (
    <GuideFadeIn delay={1300} duration={600} className={classes('medium14_333333', speech.bubble)}>
      <GuideFadeIn delay={2200} duration={300}>
        千里之行始于足下，
      </GuideFadeIn>
      <GuideFadeIn delay={3000} duration={500}>
        从第一个<span className="medium15_E8BC1B">专属任务</span>开始吧！
      </GuideFadeIn>
    </GuideFadeIn>
  )
}
