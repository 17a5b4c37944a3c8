import type { ChannelMethods } from '../bridge'
import type { MotionReading, SensorReading } from '../orientationSensor'
import { PanelSetting } from '../PanelSetting'

/** Where gravity pulls on the panel's pad, such as "0.5 -0.2": to the right and down, 1 at most. Empty: nowhere. */
export const playedTilt = new PanelSetting<string>('playedTilt', '')

/** ms between two readings */
const interval = 200
const gravity = 9.81
/** Browsers have no compass for web pages, and nobody needs to know where north is. */
const magneticField: SensorReading = [0, 22, -42]

function playedAcceleration(): SensorReading | null {
  const [right = 0, down = 0] = playedTilt.value.split(' ').map(Number)
  if (playedTilt.value === '') return null
  return [-right * gravity, down * gravity, Math.sqrt(Math.max(0, 1 - right ** 2 - down ** 2)) * gravity]
}

const askForMotion = () =>
  (window.DeviceMotionEvent as { requestPermission?(): Promise<string> } | undefined)?.requestPermission?.()

interface Watch {
  tell(reading: MotionReading): void
  signal: AbortSignal
}

/** The browser's own readings, unless the panel tilts the phone. A desktop has none. */
export const motionSensorsChannel: ChannelMethods = {
  watch({ tell, signal }: Watch) {
    let last = 0
    const take = ({ accelerationIncludingGravity: reading, timeStamp }: DeviceMotionEvent) => {
      if (!reading || reading.x === null || playedTilt.value !== '' || timeStamp - last < interval) return
      last = timeStamp
      tell({ acceleration: [reading.x, reading.y ?? 0, reading.z ?? 0], magneticField })
    }
    const play = () => {
      const acceleration = playedAcceleration()
      if (acceleration) tell({ acceleration, magneticField })
    }
    window.addEventListener('devicemotion', take, { signal })
    // An iPhone tells nothing until the person allows it, and only asks after a tap.
    window.addEventListener('click', () => void askForMotion()?.catch(() => {}), { signal, once: true })
    signal.addEventListener('abort', playedTilt.subscribe(play))
    play()
  },
}
