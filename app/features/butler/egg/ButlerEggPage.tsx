import { useEffect } from 'react'
import { ButlerPhase } from '../../../../shared/records/butler'
import { appRouter } from '../../../core/router'
import { classes } from '../../../ui/classes'
import tasks from '../../../ui/icons/bill-list.svg'
import question from '../../../ui/icons/question.svg'
import { LayoutStyle } from '../../../ui/LayoutStyle'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import finger from '../../../ui/pictures/finger.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { ButlerEggPag, ButlerEggPagScale } from '../figure/animationNames'
import { ButlerSkeletonView } from '../figure/ButlerSkeletonView'
import styles from './ButlerEggPage.module.css'
import type { ButlerEggViewModel } from './ButlerEggViewModel'

const { width, height } = ButlerEggPag.huxi
const { factor } = ButlerEggPagScale.scale45

const statusLines: Partial<Record<ButlerPhase['name'], string>> = {
  incubating: '距离破壳还有',
  unhatch: '快来帮小管家破壳吧',
  hatched: '已破壳',
}

export function ButlerEggPage({ viewModel }: { viewModel: ButlerEggViewModel }) {
  useObservable(viewModel)
  useEffect(() => viewModel.comeIntoView(), [viewModel])
  const { phase } = viewModel
  const isIncubating = phase === ButlerPhase.incubating
  const poke = () => viewModel.pokeButlerEgg()
  return (
    <LoadStatePageScaffold title="小管家破壳" titleView={<span />} layout={LayoutStyle.fromTop}>
      <div className={styles.page}>
        <p className={styles.status} role="status">
          {phase && statusLines[phase.name]}
        </p>
        <Countdown viewModel={viewModel} />
        <TapGuard className={styles.egg} onTap={poke} aria-label="小管家的蛋">
          <ButlerSkeletonView queue={viewModel.animations} width={width / factor} height={height / factor} />
        </TapGuard>
        <TapGuard className={styles.link} onTap={() => appRouter().push('/butler/butler_intro_page')}>
          <img src={question} alt="" width={16} height={16} />
          小管家是什么
        </TapGuard>
        {isIncubating ? (
          <section className={styles.panel}>
            <h2>选择以下方式缩短破壳时间</h2>
            <div>
              <TapGuard onTap={() => viewModel.openHatchTasks()}>
                <img src={tasks} alt="" width={16} height={16} />
                做任务
                <br />
                快速破壳
              </TapGuard>
              <TapGuard onTap={() => viewModel.openButlerActivityPage()}>
                <img src={tasks} alt="" width={16} height={16} />
                参与活动
                <br />
                飞速破壳
              </TapGuard>
            </div>
          </section>
        ) : (
          <TapGuard
            className={classes(styles.poke, phase === ButlerPhase.hatched && styles.over)}
            onTap={poke}
          >
            <img src={finger} alt="" width={24} height={24} />
            敲一敲帮助破壳
          </TapGuard>
        )}
      </div>
    </LoadStatePageScaffold>
  )
}

const twoDigits = (value: number) => String(value).padStart(2, '0')

function Countdown({ viewModel }: { viewModel: ButlerEggViewModel }) {
  const { days, hours, minutes, seconds } = useObservable(viewModel.hatchCountdown)
  return (
    <p className={styles.countdown} role="timer">
      <b>{days}</b>天<b>{twoDigits(hours)}</b>:<b>{twoDigits(minutes)}</b>:<b>{twoDigits(seconds)}</b>
    </p>
  )
}
