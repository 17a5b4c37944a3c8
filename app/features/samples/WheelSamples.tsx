import { showDateWheelPicker, showMonthPicker } from '../../ui/pickers/DateWheelPicker'
import { showSecondsDateTimePicker } from '../../ui/pickers/SecondsDateTimeSelectDialog'
import { AnswerSample } from './Sample'

export function WheelSamples() {
  return (
    <>
      <AnswerSample
        name="showDateWheelPicker"
        about="生日：到今年为止"
        run={() => showDateWheelPicker({ title: '生日' })}
      />
      <AnswerSample
        name="showMonthPicker"
        about="2022 年到明年"
        run={() => new Promise((onPicked) => void showMonthPicker({ onPicked, initialText: '2026年12月' }))}
      />
      <AnswerSample
        name="showSecondsDateTimePicker"
        about="日期和时间分两页"
        run={() => showSecondsDateTimePicker(new Date(), new Date().getFullYear() + 1)}
      />
    </>
  )
}
