import { copyDateTime } from '../../../../shared/dates'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { getLogger } from '../../../core/log'
import { Observable } from '../../../core/Observable'
import { type CalendarDay, calendarDayOf, turned } from '../../../ui/pickers/calendarDay'

export const minuteStep = 5
/** ms from the last turn until the wheels go back */
const returnTime = 300

/** As the wheels show it. */
export interface TurnedTime extends CalendarDay {
  hour: number
  /** A multiple of five. */
  minute: number
}

const shownTime = (date: Date): TurnedTime => ({
  ...calendarDayOf(date),
  hour: date.getHours(),
  minute: date.getMinutes() - (date.getMinutes() % minuteStep),
})

/** There is no wheel for the year: in January, December is the last one. */
function yearOfMonth(month: number): number {
  const now = calendarDayOf(new Date())
  return month - now.month > 6 ? now.year - 1 : now.year
}

/** When something happened: wheels that are turned into the future come back to now. */
export class OccurrenceTimeVM extends BaseViewModel {
  readonly time = new Observable(shownTime(new Date()))
  private returning: ReturnType<typeof setTimeout> | undefined

  override initViewModel(): void {
    this.watchObservables([this.time])
    this.keep(() => clearTimeout(this.returning))
  }

  turn(change: Partial<TurnedTime>): void {
    const { value } = this.time
    const year = yearOfMonth(change.month ?? value.month)
    const day = turned(value, { ...change, ...(year !== value.year && { year }) })
    this.time.value = { ...value, ...change, ...day }
    this.isPickedTimeValid()
  }

  /** Nothing while the wheels stand in the future. */
  get picked(): Date | null {
    return this.isPickedTimeValid() ? this.moment : null
  }

  private get moment(): Date {
    return copyDateTime(new Date(), { ...this.time.value, second: 0, millisecond: 0 })
  }

  private isPickedTimeValid(): boolean {
    const difference = Math.trunc((this.moment.getTime() - Date.now()) / 1000)
    getLogger('mx_sop').fine(`_isValidTime difference: ${difference}`)
    clearTimeout(this.returning)
    if (difference < 0) return true
    this.returning = setTimeout(() => {
      this.time.value = shownTime(new Date())
    }, returnTime)
    return false
  }
}
