import { dayPattern, parseDate } from '../../../shared/dates'
import { showDateWheelPicker } from '../../ui/pickers/DateWheelPicker'

/** Nothing when the sheet was closed without an answer. */
export const chooseBirthday = (current: string) =>
  showDateWheelPicker({ title: '生日', initial: parseDate(current, dayPattern), endsToday: true })
