import type { Ref } from 'react'
import { classes } from '../../../../ui/classes'
import { CrossPainter, DirectionTrianglePainter } from '../../../../ui/drawings/shapes'
import { useObservable } from '../../../../ui/useObservable'
import styles from './RecordingOverlay.module.css'
import type { VoiceInput } from './VoiceInput'
import { VoiceLevelMeter } from './VoiceLevelMeter'
import { formatRecordingTime } from './voiceLevel'

interface Props {
  voice: VoiceInput
  cancelCircle: Ref<HTMLElement>
}

/** Covers the screen while somebody speaks. */
export function RecordingOverlay({ voice, cancelCircle }: Props) {
  const isCancelling = useObservable(voice.isCancelling)
  const progress = useObservable(voice.progress)
  return (
    <div className={classes(styles.overlay, isCancelling && styles.cancelling)}>
      <div className={styles.bubble} role="status">
        <p>{isCancelling ? '松手取消发送' : progress && formatRecordingTime(progress.length)}</p>
        <VoiceLevelMeter level={progress?.level ?? 0} />
      </div>
      <DirectionTrianglePainter
        direction="down"
        width={16}
        height={10}
        color={isCancelling ? 'var(--alarm)' : 'var(--yellow)'}
      />
      <div className={styles.circlePlace}>
        <i ref={cancelCircle} className={styles.circle} data-testid="cancel-recording">
          <CrossPainter width={16} height={16} />
        </i>
      </div>
      <p className={styles.hint}>{!isCancelling && '松开发送'}</p>
      <div className={styles.arc} />
    </div>
  )
}
