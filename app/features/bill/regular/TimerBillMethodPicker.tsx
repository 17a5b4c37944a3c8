import { useState } from 'react'
import { BillTimerMethodType } from '../../../../shared/records/scheduledBill'
import { showOverlay } from '../../../ui/overlay'
import { Wheel } from '../../../ui/pickers/Wheel'
import { WheelSheet } from '../../../ui/pickers/WheelSheet'
import { TabBar } from '../../../ui/tabs'
import { periodLabels } from './schedule'

interface Choice {
  method: BillTimerMethodType
  /** As the wheel shows it: "周三", "15". */
  label: string
}

const tag = 'timer_bill_method_dialog'
const methods = BillTimerMethodType.members

/** How a rule repeats. None when the sheet was put away. */
export function showTimerBillMethodDialog(): Promise<Choice | undefined> {
  const picker = (close: (choice?: Choice) => void) => <TimerBillMethodPicker close={close} />
  return showOverlay<Choice>(picker, { tag, align: 'bottom' })
}

function TimerBillMethodPicker({ close }: { close(choice?: Choice): void }) {
  const [method, setMethod] = useState<BillTimerMethodType>(BillTimerMethodType.daily)
  const [index, setIndex] = useState(0)
  const labels = periodLabels(method)
  const open = (tab: string) => {
    setMethod(methods.find(({ label }) => label === tab) ?? BillTimerMethodType.daily)
    setIndex(0)
  }
  return (
    <WheelSheet
      title={<TabBar tabs={methods.map(({ label }) => label)} chosen={method.label} onChoose={open} />}
      onCancel={() => close()}
      onConfirm={() => close({ method, label: labels[index] ?? '' })}
    >
      <Wheel key={method.name} label="重复周期" items={labels} index={index} onTurn={setIndex} />
    </WheelSheet>
  )
}
