import { memo, type ReactNode, type RefObject, useEffect, useMemo, useRef, useState } from 'react'
import { type CustomItemComponentProps, Virtualizer } from 'virtua'
import type { BillFlowModel, DailyFlowGroupModel } from '../../../../shared/records/bill'
import { classes } from '../../../ui/classes'
import styles from './DayCards.module.css'
import { useHeldPlace } from './useHeldPlace'

/** Of a row. With it the next rows are ready before the first ones have been measured. */
const usualHeight = 73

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
  const pieces = useMemo(() => days.flatMap(piecesOf), [days])
  useHeldPlace(scroller, list, pieces)
  useEffect(() => {
    // What lies above the cards comes, grows and goes.
    const growth = new ResizeObserver(() => setMargin(list.current?.offsetTop ?? 0))
    for (const part of scroller.current?.children ?? []) growth.observe(part)
    return () => growth.disconnect()
  }, [scroller])
  return (
    <div ref={list}>
      <Virtualizer
        scrollRef={scroller}
        startMargin={margin}
        itemSize={usualHeight}
        item={Place}
        data={pieces}
      >
        {(piece) => (
          <CardPiece
            key={piece.bill ? piece.bill.id || piece.bill.tempId : `${piece.day.date} ${piece.place}`}
            {...piece}
            header={header}
            row={row}
          />
        )}
      </Virtualizer>
    </div>
  )
}

/**
 * Contained, as the list would have it, each piece loses its part of a pixel, and lines between them get lost. It
 * moves at once, or nobody could hold the place that is read.
 */
function Place({ index: _, style, ...others }: CustomItemComponentProps) {
  return <div {...others} style={{ ...style, contain: 'none', transition: 'none' }} />
}

/** Drawn anew when the list is, never while it only scrolls. */
const CardPiece = memo(({ day, bill, isLast, header, row }: Piece & Pick<Props, 'header' | 'row'>) => (
  <div className={classes(styles.piece, !bill && styles.first, isLast && styles.last)}>
    {bill ? row(bill, day, isLast) : header(day)}
  </div>
))

interface Piece {
  day: DailyFlowGroupModel
  /** Of the card in the list; a day may have several. */
  place: number
  /** None: the head of the card. */
  bill?: BillFlowModel
  isLast: boolean
}

function piecesOf(day: DailyFlowGroupModel, place: number): Piece[] {
  const bills = day.list ?? []
  return [
    { day, place, isLast: bills.length === 0 },
    ...bills.map((bill, index) => ({ day, place, bill, isLast: index + 1 === bills.length })),
  ]
}
