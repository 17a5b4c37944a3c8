import type { PointerEvent } from 'react'
import { useObservable } from '../../../ui/useObservable'
import { playedTilt } from '../../browser/motionSensors'

/** A pad on which gravity is pulled to a side, as by tilting the phone. */
export function MotionSection() {
  const tilt = useObservable(playedTilt)
  const [right = 0, down = 0] = tilt.split(' ').map(Number)
  const pull = ({ currentTarget, buttons, clientX, clientY }: PointerEvent) => {
    if (buttons === 0) return
    const { x, y, width, height } = currentTarget.getBoundingClientRect()
    const [right, down] = [(2 * (clientX - x)) / width - 1, (2 * (clientY - y)) / height - 1]
    const length = Math.max(1, Math.hypot(right, down))
    playedTilt.value = `${(right / length).toFixed(2)} ${(down / length).toFixed(2)}`
  }
  return (
    <details>
      <summary>How the phone is held</summary>
      <p>Drag the dot to where things roll.</p>
      <div className="pad" onPointerDown={pull} onPointerMove={pull}>
        <i style={{ left: `${50 + 50 * right}%`, top: `${50 + 50 * down}%` }} />
      </div>
      <button
        type="button"
        onClick={() => {
          playedTilt.value = ''
        }}
      >
        As the device is held
      </button>
    </details>
  )
}
