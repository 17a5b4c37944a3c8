import { type ReactNode, type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { Virtualizer } from 'virtua'
import type { BillFlowModel, DailyFlowGroupModel } from '../../../../shared/records/bill'
import { classes } from '../../../ui/classes'
import styles from './DayCards.module.css'

interface Props {
  days: readonly DailyFlowGroupModel[]
  /** Scrolls the page that the cards are part of. */
  scroller: RefObject<HTMLDivElement | null>
  header(day: DailyFlowGroupModel): ReactNode
  row(bill: BillFlowModel, day: DailyFlowGroupModel, isLast: boolean): ReactNode
}

/** A white card for each day. Only what is in sight is drawn, piece by piece: a day may have a thousand bills. */
export function DayCards({ days, scroller, header, row }: Props) {
  const list = useRef<HTMLDivElement>(null)
  const [margin, setMargin] = useState(0)
  useLayoutEffect(() => setMargin(list.current?.offsetTop ?? 0), [])
  return (
    <div ref={list}>
      <Virtualizer scrollRef={scroller} startMargin={margin} data={days.flatMap(piecesOf)}>
        {({ day, bill, isLast }) => (
          <div
            key={bill ? bill.id : `${day.date} ${day.list?.[0]?.id}`}
            className={classes(styles.piece, !bill && styles.first, isLast && styles.last)}
          >
            {bill ? row(bill, day, isLast) : header(day)}
          </div>
        )}
      </Virtualizer>
    </div>
  )
}

interface Piece {
  day: DailyFlowGroupModel
  /** None: the head of the card. */
  bill?: BillFlowModel
  isLast: boolean
}

function piecesOf(day: DailyFlowGroupModel): Piece[] {
  const bills = day.list ?? []
  return [
    { day, isLast: bills.length === 0 },
    ...bills.map((bill, index) => ({ day, bill, isLast: index + 1 === bills.length })),
  ]
}
