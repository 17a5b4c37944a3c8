import { useState } from 'react'
import { formatDate, parseDate } from '../../../../shared/dates'
import { dismissOverlay, showOverlay } from '../../../ui/overlay'
import { showMonthPicker } from '../../../ui/pickers/DateWheelPicker'
import { ConfirmSheet } from '../../../ui/sheets/ConfirmSheet'
import { showToast } from '../../../ui/toast'
import { ChoiceChip, ChoiceGroup, RangeDash } from './ChoiceChip'
import { type DateRangeChoice, isSameChoice, longLabelOf, quickChoices } from './DateRangeChoice'

const tag = 'MonthSelectDialog'
const pattern = 'yyyy.M.d'

/** Gives nothing when it is put away. */
export function showMonthSelectDialog(chosen: DateRangeChoice): Promise<DateRangeChoice | undefined> {
  return showOverlay(<BillDateRangeSheet initial={chosen} />, { tag, align: 'bottom' })
}

function BillDateRangeSheet({ initial }: { initial: DateRangeChoice }) {
  const [choice, setChoice] = useState(initial)
  const [options] = useState(quickChoices)
  const { start, end } = choice
  const pick = (set: (day: string) => void) =>
    showMonthPicker({
      initialText: formatDate(new Date(), pattern),
      pattern,
      withDay: true,
      onPicked: (date) => set(formatDate(date)),
    })
  const pickStart = (day: string) => {
    if (end && day > end) showToast('开始日期不能大于结束日期')
    else setChoice({ start: day, end })
  }
  const pickEnd = (day: string) => {
    if (start && day < start) showToast('结束日期不能小于开始日期')
    else setChoice({ start, end: day })
  }
  return (
    <ConfirmSheet
      title="选择时间"
      height={379}
      padding="16px 16px 43px"
      iconMargin={4}
      onCancel={() => dismissOverlay(tag)}
      onConfirm={() => dismissOverlay(tag, choice)}
    >
      <ChoiceGroup title="账单日期">
        {options.map((option) => (
          <ChoiceChip
            key={longLabelOf(option)}
            isChosen={isSameChoice(option, choice)}
            onTap={() => setChoice(option)}
          >
            {longLabelOf(option)}
          </ChoiceChip>
        ))}
      </ChoiceGroup>
      <ChoiceGroup title="自定义日期">
        <ChoiceChip isChosen={Boolean(start)} onTap={() => pick(pickStart)}>
          {dayLabel(start) ?? '开始日期'}
        </ChoiceChip>
        <RangeDash />
        <ChoiceChip isChosen={Boolean(end)} onTap={() => pick(pickEnd)}>
          {dayLabel(end) ?? '结束日期'}
        </ChoiceChip>
      </ChoiceGroup>
    </ConfirmSheet>
  )
}

function dayLabel(day: string | undefined): string | null {
  const date = parseDate(day ?? '')
  return date && formatDate(date, pattern)
}
