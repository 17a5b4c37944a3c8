import { useState } from 'react'
import { GenderType } from '../../../shared/records/user'
import { dismissOverlay, showOverlay } from '../../ui/overlay'
import { Wheel } from '../../ui/pickers/Wheel'
import { WheelSheet } from '../../ui/pickers/WheelSheet'

const tag = 'GenderSheet'
const offered: GenderType[] = [GenderType.boy, GenderType.girl]

/** `uknown` when the sheet was closed without an answer. */
export async function chooseGender(current: GenderType): Promise<GenderType> {
  return (
    (await showOverlay<GenderType>(<GenderSheet current={current} />, { tag, align: 'bottom' })) ??
    GenderType.uknown
  )
}

function GenderSheet({ current }: { current: GenderType }) {
  const [gender, setGender] = useState<GenderType>(current === GenderType.uknown ? GenderType.boy : current)
  return (
    <WheelSheet
      title="性别"
      onCancel={() => dismissOverlay(tag)}
      onConfirm={() => dismissOverlay(tag, gender)}
    >
      <Wheel
        label="性别"
        items={offered.map((type) => type.label)}
        rowHeight={38}
        index={Math.max(0, offered.indexOf(gender))}
        onTurn={(index) => setGender(offered[index] ?? gender)}
      />
    </WheelSheet>
  )
}
