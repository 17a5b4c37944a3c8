import { useState } from 'react'
import { BillBelongType } from '../../../../shared/records/bill'
import { showOverlay } from '../../../ui/overlay'
import { Wheel } from '../../../ui/pickers/Wheel'
import { WheelSheet } from '../../../ui/pickers/WheelSheet'

/** Whose bills they are. None when the sheet was put away. */
export function showBelongPicker(): Promise<BillBelongType | undefined> {
  return showOverlay<BillBelongType>((close) => <BelongPickerSheet close={close} />, { align: 'bottom' })
}

function BelongPickerSheet({ close }: { close(picked?: BillBelongType): void }) {
  const [index, setIndex] = useState(0)
  return (
    <WheelSheet
      title="关联方"
      onCancel={() => close()}
      onConfirm={() => close(BillBelongType.members[index])}
    >
      <Wheel
        label="关联方"
        items={BillBelongType.members.map(({ label }) => label)}
        index={index}
        onTurn={setIndex}
      />
    </WheelSheet>
  )
}
