import { useState } from 'react'
import { PlanWay } from '../../../../shared/records/plan'
import { showOverlay } from '../../../ui/overlay'
import { Wheel } from '../../../ui/pickers/Wheel'
import { WheelSheet } from '../../../ui/pickers/WheelSheet'

const { day, week, month, free } = PlanWay
/** Those in which two people can save for a wish. */
export const wishWays: readonly PlanWay[] = [day, week, month, free]

interface Props {
  chosen: PlanWay
  close(picked?: PlanWay): void
}

/** None when the sheet was put away. */
export function pickSaveWay(chosen: PlanWay): Promise<PlanWay | undefined> {
  const sheet = (close: Props['close']) => <SaveWaySheet chosen={chosen} close={close} />
  return showOverlay<PlanWay>(sheet, { align: 'bottom' })
}

function SaveWaySheet({ chosen, close }: Props) {
  const [index, setIndex] = useState(Math.max(0, wishWays.indexOf(chosen)))
  return (
    <WheelSheet
      title={<span className="medium17_333333">存钱方式</span>}
      onCancel={() => close()}
      onConfirm={() => close(wishWays[index])}
    >
      <Wheel
        isLarge
        label="存钱方式"
        items={wishWays.map(({ label }) => label)}
        index={index}
        rowHeight={38}
        onTurn={setIndex}
      />
    </WheelSheet>
  )
}
