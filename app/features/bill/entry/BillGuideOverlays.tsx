import { type ReactNode, useEffect } from 'react'
import { getLogger } from '../../../core/log'
import { GuideBubble, GuideHintWidget } from '../../../ui/GuideBubble'
import type { Rect } from '../../../ui/screen'
import { TouchVeil } from '../../../ui/TouchVeil'
import { useObservable } from '../../../ui/useObservable'
import styles from './BillGuideOverlays.module.css'
import type { BillGuides } from './BillGuides'

const width = 249
const log = getLogger('AppLog')

/** What is said about the editor's panel, if anything. */
export function BillGuideOverlays({ guides }: { guides: BillGuides }): ReactNode {
  const { firstTaskTarget, feedbackTarget } = guides
  const firstTaskPanel = useObservable(firstTaskTarget)
  const feedbackPanel = useObservable(feedbackTarget)
  const feedbackText = useObservable(guides.feedbackText)
  return (
    <>
      {firstTaskPanel && (
        <BillHighLightOverlay panel={firstTaskPanel} onTap={() => guides.dismissFirstTaskGuide()} />
      )}
      {feedbackPanel && (
        <BillFeedbackOverlay
          panel={feedbackPanel}
          text={feedbackText}
          onEnd={() => feedbackTarget.dismissBillGuide()}
        />
      )}
    </>
  )
}

/** Shows a beginner where the first bill is entered. */
function BillHighLightOverlay({ panel, onTap }: { panel: Rect; onTap(): void }) {
  useEffect(() => log.info('BillHighLightOverlay build'))
  return (
    <>
      <button type="button" className={styles.cover} onClick={onTap}>
        <GuideHintWidget highlight={panel} />
        <div className={styles.bubble} style={{ width, bottom: panel.height + 12 }}>
          <GuideBubble hasMascot tail="down" tailAt={width / 2}>
            {'第一个任务——\n来记录一笔你最近的日常消费吧～'}
          </GuideBubble>
        </div>
      </button>
      <TouchVeil />
    </>
  )
}

interface FeedbackProps {
  panel: Rect
  text: string
  onEnd(): void
}

/** Says something nice, and goes by itself. */
function BillFeedbackOverlay({ panel, text, onEnd }: FeedbackProps) {
  useEffect(() => log.info('BillFeedbackOverlay build'))
  return (
    <div
      className={styles.feedback}
      style={{ width, bottom: panel.height + 12 }}
      role="status"
      onAnimationEnd={(event) => event.target === event.currentTarget && onEnd()}
    >
      <GuideBubble hasMascot tail="down" tailAt={width / 2}>
        {text}
      </GuideBubble>
    </div>
  )
}
