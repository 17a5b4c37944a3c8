import { daysInMonth, padTwoDigits } from '../../../../shared/dates'
import { packageText } from '../../../core/texts/packageTexts'
import { showOverlay } from '../../../ui/overlay'
import { numbers } from '../../../ui/pickers/calendarDay'
import { Wheel } from '../../../ui/pickers/Wheel'
import { useObservable } from '../../../ui/useObservable'
import { useOwnViewModel } from '../../../ui/useOwnViewModel'
import { minuteStep, OccurrenceTimeVM, type TurnedTime } from './OccurrenceTimeVM'
import styles from './SopDateTimePicker.module.css'
import { SopSheet } from './SopSheet'

/** A moment that has passed; nothing when the person puts the sheet away. */
export function pickOccurrenceTime(): Promise<Date | undefined> {
  return showOverlay<Date>((close) => <SopDateTimePicker close={close} />, {
    align: 'bottom',
    animation: 'fade',
  })
}

const months = numbers(1, 12)
const hours = numbers(0, 23)
const minutes = numbers(0, 11).map((step) => step * minuteStep)

function SopDateTimePicker({ close }: { close(time?: Date): void }) {
  const viewModel = useOwnViewModel(() => new OccurrenceTimeVM())
  const time = useObservable(viewModel.time)
  const wheel = (part: keyof TurnedTime, values: readonly number[], label: string, after = '') => (
    <div className={styles.part}>
      <div className={styles.wheel}>
        <Wheel
          label={label}
          items={values.map(padTwoDigits)}
          index={values.indexOf(time[part])}
          rowHeight={45}
          onTurn={(index) => viewModel.turn({ [part]: values[index] })}
        />
      </div>
      <span>
        {label}
        {after}
      </span>
    </div>
  )
  const confirm = () => {
    const { picked } = viewModel
    if (picked) close(picked)
  }
  return (
    <SopSheet onCancel={() => close()} onConfirm={confirm}>
      <div className={styles.wheels}>
        {wheel('month', months, packageText('mx_sop', 'sopMonth'))}
        {wheel('day', numbers(1, daysInMonth(time.year, time.month)), packageText('mx_sop', 'sopDay'))}
        {wheel('hour', hours, packageText('mx_sop', 'sopHour'))}
        {wheel(
          'minute',
          minutes,
          packageText('mx_sop', 'sopMinute'),
          `\u00a0\u00a0${packageText('mx_sop', 'sopAround')}`,
        )}
      </div>
    </SopSheet>
  )
}
