import { type CSSProperties, useState } from 'react'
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

const wheelStyle = { display: 'contents', '--item-size': '19px' } as CSSProperties

/** None when the sheet was put away. */
export function pickSaveWay(chosen: PlanWay): Promise<PlanWay | undefined> {
  const sheet = (close: Props['close']) => <SaveWaySheet chosen={chosen} close={close} />
  return showOverlay<PlanWay>(sheet, { align: 'bottom' })
}

function SaveWaySheet({ chosen, close }: Props) {
  /** A plan may be saved for in a way that the wheel lacks: it stays until the wheel turns. */
  const [picked, setPicked] = useState(chosen)
  return (
    <WheelSheet
      title={<span className="medium17_333333">存钱方式</span>}
      onCancel={() => close()}
      onConfirm={() => close(picked)}
    >
      <div style={wheelStyle}>
        <Wheel
          isLarge
          label="存钱方式"
          items={wishWays.map(({ label }) => label)}
          index={Math.max(0, wishWays.indexOf(picked))}
          rowHeight={38}
          onTurn={(index) => setPicked((now) => wishWays[index] ?? now)}
        />
      </div>
    </WheelSheet>
  )
}
