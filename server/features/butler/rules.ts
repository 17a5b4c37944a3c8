import { ButlerPhase, ButlerTaskReqType, ButlerTaskType } from '../../../shared/records/butler'
import type { Butler, ButlerTask } from '../../core/schema'
import type { ButlerSettings } from '../../core/settingsFile/butlerSettings'

const hour = 60 * 60_000
const fullMeter = 100
/** An egg is never low. */
const noDots = { mood: false, satiety: false }

/** Rounded up, so that somebody may knock as soon as it says 0. */
export const secondsToHatching = ({ hatches_at }: Pick<Butler, 'hatches_at'>, at = Date.now()) =>
  Math.max(0, Math.ceil((hatches_at - at) / 1000))

export function phaseOf(butler: Butler | undefined, at = Date.now()): ButlerPhase {
  if (!butler) return ButlerPhase.unclaimed
  if (butler.is_hatched) return ButlerPhase.hatched
  return secondsToHatching(butler, at) > 0 ? ButlerPhase.incubating : ButlerPhase.unhatch
}

export type MeterName = 'mood' | 'satiety'

/** What is left of both by now, with fractions. */
export function metersOf(butler: Butler, { meters }: ButlerSettings, at = Date.now()) {
  const lost = butler.is_hatched ? ((at - butler.meters_at) / hour) * meters.sinkPerHour : 0
  const left = (value: number) => Math.min(fullMeter, Math.max(0, value - lost))
  return { mood: left(butler.mood), satiety: left(butler.satiety) }
}

/** As people see one, with its status. */
export function shownMeter(value: number, { meters }: ButlerSettings) {
  const shown = Math.ceil(value)
  return { value: shown, status: shown < meters.low ? 0 : shown < meters.high ? 1 : 2 }
}

/** Which meters call for help. */
export function dotsOf(butler: Butler | undefined, settings: ButlerSettings): Record<MeterName, boolean> {
  if (!butler?.is_hatched) return noDots
  const { mood, satiety } = metersOf(butler, settings)
  const isLow = (value: number) => shownMeter(value, settings).status === 0
  return { mood: isLow(mood), satiety: isLow(satiety) }
}

export interface Task {
  id: number
  type: 'hatch' | MeterName
  /** The value of a `ButlerTaskReqType`. */
  asksFor: 'watch' | 'account'
  limit: number
  /** Points of the meter, or hours less in the egg. */
  gain: number
}

const types = [ButlerTaskType.hatch, ButlerTaskType.mood, ButlerTaskType.satiety]

export function allTasks({ tasks }: ButlerSettings): Task[] {
  return types.flatMap(({ value: type }, index) => {
    const [video, bills] =
      type === 'hatch' ? [tasks.videoHours, tasks.billsHours] : [tasks.videoPoints, tasks.billsPoints]
    return [
      { id: 2 * index + 1, type, asksFor: ButlerTaskReqType.watch.value, limit: 1, gain: video },
      { id: 2 * index + 2, type, asksFor: ButlerTaskReqType.account.value, limit: tasks.bills, gain: bills },
    ]
  })
}

export function tasksOfPhase(phase: ButlerPhase, settings: ButlerSettings): Task[] {
  if (phase !== ButlerPhase.incubating && phase !== ButlerPhase.hatched) return []
  return allTasks(settings).filter(({ type }) => (type === 'hatch') === (phase === ButlerPhase.incubating))
}

type Progress = Pick<ButlerTask, 'done' | 'is_paid'> | undefined

/** The number of a `ButlerTaskStatus`. */
export function taskStatus({ limit }: Task, progress: Progress): number {
  if (progress?.is_paid) return 2
  return (progress?.done ?? 0) >= limit ? 1 : 0
}

export function afterReward(butler: Butler, { type, gain }: Task, settings: ButlerSettings): Partial<Butler> {
  const at = Date.now()
  if (type === 'hatch') return { hatches_at: Math.round(butler.hatches_at - gain * hour) }
  const meters = metersOf(butler, settings, at)
  return { ...meters, [type]: Math.min(fullMeter, meters[type] + gain), meters_at: at }
}

export const incubationEnd = ({ incubationHours }: ButlerSettings) =>
  Math.round(Date.now() + incubationHours * hour)
