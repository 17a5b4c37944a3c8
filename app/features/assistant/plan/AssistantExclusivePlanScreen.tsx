import { type PointerEvent, useLayoutEffect, useRef } from 'react'
import { PrimaryButton } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import { TwoDotFlipIndicator } from '../../../ui/drawings/TwoDotFlipIndicator'
import { Emoji } from '../../../ui/Emoji'
import { followSwipe } from '../../../ui/followSwipe'
import { useObservable } from '../../../ui/useObservable'
import styles from './AssistantExclusivePlanScreen.module.css'
import type { AssistantExclusivePlanViewModel } from './AssistantExclusivePlanViewModel'
import { ExclusiveTaskPage } from './ExclusiveTaskPage'
import type { ExclusiveTaskViewModel } from './ExclusiveTaskViewModel'
import { GuideFadeIn } from './GuideFadeIn'
import { PlanAnalysis } from './PlanAnalysis'

interface Props {
  viewModel: AssistantExclusivePlanViewModel
}

export function AssistantExclusivePlanScreen({ viewModel }: Props) {
  const task = useObservable(viewModel.firstTask)
  return (
    <main className={styles.screen} aria-label="专属计划">
      <div className={styles.check}>
        <Emoji emoji="✅" size={24} />
      </div>
      <h1 className={styles.title}>小助手为您准备了专属计划</h1>
      <div className={styles.panel}>
        {task ? (
          <PlanPages viewModel={viewModel} task={task} />
        ) : (
          <div className={styles.reading}>
            <PlanAnalysis plan={viewModel.plan} onNext={() => viewModel.onAnalysisNext()} />
          </div>
        )}
      </div>
      {useObservable(viewModel.showStartButton) && (
        <PrimaryButton className={styles.start} onTap={() => viewModel.onStartUsingTap()}>
          开始使用
        </PrimaryButton>
      )}
    </main>
  )
}

/** The plan and its first task. The task comes first, and stays until it has told all. */
function PlanPages({ viewModel, task }: Props & { task: ExclusiveTaskViewModel }) {
  const isFree = useObservable(viewModel.swipeEnabled)
  const pages = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    pages.current?.scrollTo({ left: pages.current.clientWidth })
  }, [])
  // A finger scrolls by itself.
  const turn = ({ nativeEvent: press }: PointerEvent) => {
    if (!isFree || press.pointerType !== 'mouse') return
    followSwipe(press, ({ clientX }) => {
      const { current } = pages
      const left = clientX < press.clientX ? current?.clientWidth : 0
      current?.scrollTo({ left: left ?? 0, behavior: 'smooth' })
    })
  }
  return (
    <>
      <div ref={pages} className={classes(styles.pages, isFree && styles.free)} onPointerDown={turn}>
        <div className={styles.reading} inert={!isFree}>
          <PlanAnalysis plan={viewModel.plan} />
        </div>
        <ExclusiveTaskPage viewModel={task} />
      </div>
      {isFree && (
        <GuideFadeIn delay={400} duration={300} className={styles.dots}>
          <TwoDotFlipIndicator pages={pages} />
        </GuideFadeIn>
      )}
    </>
  )
}
