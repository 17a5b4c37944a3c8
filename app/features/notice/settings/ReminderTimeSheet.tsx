import { useState } from 'react'
import { padTwoDigits, parseDate } from '../../../../shared/dates'
import { dismissOverlay, showOverlay } from '../../../ui/overlay'
import { numbers } from '../../../ui/pickers/calendarDay'
import { Wheel } from '../../../ui/pickers/Wheel'
import { WheelSheet, wideFrame } from '../../../ui/pickers/WheelSheet'
import { firstReminderTime } from './notifySettings'

const tag = 'ReminderTimeSheet'
const pattern = 'HH:mm'

/** "07:05". Closed without a choice, it gives the time that it began with. */
export async function pickReminderTime(current: string): Promise<string> {
  const sheet = <ReminderTimeSheet current={current} />
  return (await showOverlay<string>(sheet, { tag, align: 'bottom' })) ?? current
}

function ReminderTimeSheet({ current }: { current: string }) {
  const [time, setTime] = useState(() => (parseDate(current, pattern) ? current : firstReminderTime))
  const [hour = 0, minute = 0] = time.split(':').map(Number)
  const turn = (hour: number, minute: number) => setTime(`${padTwoDigits(hour)}:${padTwoDigits(minute)}`)
  return (
    <WheelSheet
      {...wideFrame}
      title="提醒时间"
      onCancel={() => dismissOverlay(tag)}
      onConfirm={() => dismissOverlay(tag, time)}
    >
      <Wheel
        label="时"
        items={numbers(0, 23).map(padTwoDigits)}
        index={hour}
        rowHeight={38}
        onTurn={(hour) => turn(hour, minute)}
      />
      <span className="medium19_333333">:</span>
      <Wheel
        label="分"
        items={numbers(0, 59).map(padTwoDigits)}
        index={minute}
        rowHeight={38}
        onTurn={(minute) => turn(hour, minute)}
      />
    </WheelSheet>
  )
}
