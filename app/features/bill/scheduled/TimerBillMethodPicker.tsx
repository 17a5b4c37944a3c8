import { useState } from 'react'
import { BillTimerMethodType, type ScheduledBillModel } from '../../../../shared/records/scheduledBill'
import { showOverlay } from '../../../ui/overlay'
import { Wheel } from '../../../ui/pickers/Wheel'
import { WheelSheet } from '../../../ui/pickers/WheelSheet'
import { adaptHeight } from '../../../ui/screen'
import { TabBar } from '../../../ui/tabs'
import { periodLabels, periodValueForSave } from './schedule'
import styles from './TimerBillMethodPicker.module.css'

interface Choice {
  method: BillTimerMethodType
  /** As the wheel shows it: "周三", "15". */
  label: string
}

interface Props {
  rule: ScheduledBillModel
  close(choice?: Choice): void
}

const tag = 'timer_bill_method_dialog'
const methods = BillTimerMethodType.members

/** How a rule repeats. None when the sheet was put away. */
export function showTimerBillMethodDialog(rule: ScheduledBillModel): Promise<Choice | undefined> {
  const picker = (close: Props['close']) => <TimerBillMethodPicker rule={rule} close={close} />
  return showOverlay<Choice>(picker, { tag, align: 'bottom' })
}

function TimerBillMethodPicker({ rule, close }: Props) {
  const [method, setMethod] = useState(
    () => methods.find(({ value }) => value === rule.method) ?? BillTimerMethodType.daily,
  )
  const labels = periodLabels(method)
  const [index, setIndex] = useState(() =>
    Math.max(
      0,
      labels.findIndex((label) => periodValueForSave(method, label) === rule.period),
    ),
  )
  const open = (tab: string) => {
    setMethod(methods.find(({ label }) => label === tab) ?? BillTimerMethodType.daily)
    setIndex(0)
  }
  return (
    <WheelSheet
      title={
        <div className={styles.tabs}>
          <TabBar
            tabs={methods.map(({ label }) => label)}
            chosen={method.label}
            indicator={<i className={styles.bar} />}
            onChoose={open}
          />
        </div>
      }
      height={adaptHeight(320)}
      onCancel={() => close()}
      onConfirm={() => close({ method, label: labels[index] ?? '' })}
    >
      <div className={styles.wheel}>
        <Wheel
          key={method.name}
          label="重复周期"
          items={labels}
          index={index}
          isLarge
          rowHeight={38}
          onTurn={setIndex}
        />
      </div>
    </WheelSheet>
  )
}
