import { useState } from 'react'
import { BillBelongType } from '../../../../shared/records/bill'
import { showOverlay } from '../../../ui/overlay'
import { Wheel } from '../../../ui/pickers/Wheel'
import { WheelSheet } from '../../../ui/pickers/WheelSheet'
import styles from './TimerBillMethodPicker.module.css'

interface Props {
  chosen: BillBelongType
  close(picked?: BillBelongType): void
}

/** Whose bills they are. None when the sheet was put away. */
export function showBelongPicker(chosen: BillBelongType): Promise<BillBelongType | undefined> {
  const sheet = (close: Props['close']) => <BillBelongPickerSheet chosen={chosen} close={close} />
  return showOverlay<BillBelongType>(sheet, { align: 'bottom' })
}

function BillBelongPickerSheet({ chosen, close }: Props) {
  const [index, setIndex] = useState(BillBelongType.members.indexOf(chosen))
  return (
    <WheelSheet
      title={<span className="medium17_333333">关联方</span>}
      padding="20px 16px var(--bottom-inset)"
      onCancel={() => close()}
      onConfirm={() => close(BillBelongType.members[index])}
    >
      <div className={styles.wheel}>
        <Wheel
          label="关联方"
          items={BillBelongType.members.map(({ label }) => label)}
          index={index}
          isLarge
          rowHeight={38}
          onTurn={setIndex}
        />
      </div>
    </WheelSheet>
  )
}
