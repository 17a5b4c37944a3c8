import { type PointerEvent, useEffect, useRef } from 'react'
import { dismissOverlay, showOverlay } from '../../../../ui/overlay'
import styles from './HoldToTalkButton.module.css'
import { RecordingOverlay } from './RecordingOverlay'
import type { VoiceInput } from './VoiceInput'
import { voicePlayer } from './VoicePlayer'

const tag = 'voice_recording'

/** Speaks while it is held. Letting go sends what was said, or deletes it on the circle above. */
export function HoldToTalkButton({ voice }: { voice: VoiceInput }) {
  const cancelCircle = useRef<HTMLElement>(null)
  // The page has gone, or another one lies over it.
  useEffect(() => () => voice.finishVoicePress('dropped'), [voice])

  const press = async ({ currentTarget, pointerId, button }: PointerEvent) => {
    if (button !== 0) return
    currentTarget.setPointerCapture(pointerId)
    voicePlayer().stop()
    const overlay = <RecordingOverlay voice={voice} cancelCircle={cancelCircle} />
    // The finger stays on this button.
    const isNotice = true
    void showOverlay(overlay, { tag, animation: 'fade', maskDismiss: false, backDismiss: false, isNotice })
    await voice.startVoicePress()
    dismissOverlay(tag)
  }
  const move = ({ clientX, clientY }: PointerEvent) => {
    const isInside = isInCancelZone(cancelCircle.current, clientX, clientY)
    if (isInside !== voice.isCancelling.value) voice.isCancelling.value = isInside
  }
  return (
    <button
      type="button"
      className={styles.button}
      onPointerDown={press}
      onPointerMove={move}
      onPointerUp={() => voice.finishVoicePress()}
      onPointerCancel={() => voice.finishVoicePress('dropped')}
      onContextMenu={(event) => event.preventDefault()}
    >
      按住说话
    </button>
  )
}

function isInCancelZone(circle: HTMLElement | null, x: number, y: number): boolean {
  if (!circle) return false
  const { left, right, top, bottom } = circle.getBoundingClientRect()
  return x >= left && x <= right && y >= top && y <= bottom
}
