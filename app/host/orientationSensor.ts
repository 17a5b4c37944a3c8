import { getLogger } from '../core/log'
import { host } from './bridge'

/** Along the phone's width, its height, and out of its screen. */
export type SensorReading = readonly [x: number, y: number, z: number]

export interface MotionReading {
  /** m/s², against gravity */
  acceleration: SensorReading
  /** µT */
  magneticField: SensorReading
}

/** How far the phone is turned, in degrees. */
export type TiltAngles = readonly [azimuth: number, pitch: number, roll: number]

/** The directions to the east, to the north and up, seen from the phone. */
type Rotation = readonly [SensorReading, SensorReading, SensorReading]

export const motionSensorsChannelName = 'motion_sensors'

const degrees = 180 / Math.PI
/** m/s²; with less the phone is falling. */
const leastAcceleration = 0.981
const leastField = 0.1

/** Tells the angles until the signal comes. A phone without sensors tells none. */
export function startOrientationSensor(tell: (angles: TiltAngles) => void, signal: AbortSignal): void {
  const take = ({ acceleration, magneticField }: MotionReading) => {
    const rotation = rotationMatrixFromSensors(acceleration, magneticField)
    if (rotation) tell(orientationFromRotation(rotation))
  }
  host
    .invoke(motionSensorsChannelName, 'watch', { tell: take, signal })
    .catch((error) => getLogger('AppLog').info('DeviceOrientationSensor accelerometer error', error))
}

export function rotationMatrixFromSensors(
  acceleration: SensorReading,
  magneticField: SensorReading,
): Rotation | null {
  const east = cross(magneticField, acceleration)
  if (Math.hypot(...acceleration) < leastAcceleration || Math.hypot(...east) < leastField) return null
  const [across, up] = [unit(east), unit(acceleration)]
  return [across, cross(up, across), up]
}

/** The roll is measured by the phone's width alone: of a phone held upright its screen can't tell it. */
export function orientationFromRotation([east, north, up]: Rotation): TiltAngles {
  return [Math.atan2(east[1], north[1]) * degrees, -Math.asin(up[1]) * degrees, -Math.asin(up[0]) * degrees]
}

function cross([ax, ay, az]: SensorReading, [bx, by, bz]: SensorReading): SensorReading {
  return [ay * bz - az * by, az * bx - ax * bz, ax * by - ay * bx]
}

function unit([x, y, z]: SensorReading): SensorReading {
  const length = Math.hypot(x, y, z)
  return [x / length, y / length, z / length]
}
