import { useState } from 'react'
import { parseDate } from '../../../shared/dates'
import { pickStartDate, showDateWheelPicker, showMonthPicker } from '../../ui/pickers/DateWheelPicker'
import { showUserBirthdayDialog } from '../../ui/pickers/FutureDatePicker'
import { showSecondsDateTimePicker } from '../../ui/pickers/SecondsDateTimeSelectDialog'
import { AnswerSample } from './Sample'
import { TextSetting } from './settings'

const thisYear = new Date().getFullYear()

export function WheelSamples() {
  return (
    <>
      <AnswerSample
        name="showDateWheelPicker"
        about="生日：到今年为止"
        run={() => showDateWheelPicker({ title: '生日' })}
      />
      <FutureDateSample />
      <AnswerSample name="pickStartDate" about="攒钱计划的开始日期" run={() => pickStartDate(new Date())} />
      <AnswerSample
        name="showMonthPicker"
        about="2022 年到明年"
        run={() => new Promise((onPicked) => void showMonthPicker({ onPicked, initialText: '2026年12月' }))}
      />
      <AnswerSample
        name="showSecondsDateTimePicker"
        about="日期和时间分两页"
        run={() => showSecondsDateTimePicker(new Date(), thisYear + 1)}
      />
      <AnswerSample
        name="showSecondsDateTimePicker 2019"
        about="2022 年以前的账单"
        run={() => showSecondsDateTimePicker(new Date(2019, 4, 3, 9, 5), thisYear + 1)}
      />
    </>
  )
}

function FutureDateSample() {
  const [initial, setInitial] = useState('2024-03-05')
  return (
    <AnswerSample
      name="showUserBirthdayDialog"
      about="明天起的日期；已过去的从明天开始"
      run={() => showUserBirthdayDialog(parseDate(initial), thisYear + 5)}
    >
      <TextSetting label="开始日期" value={initial} onChange={setInitial} />
    </AnswerSample>
  )
}
