import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { single } from '../../../core/single'
import { pointsOf } from '../../../ui/screen'
import styles from './BillFlowRow.module.css'
import { splitTitle } from './splitTitle'

/** Measures texts. */
export const ruler = single(() => document.createElement('canvas').getContext('2d'))

/** Characters that fit beside the widest amount: most titles need no measuring. */
const alwaysFitting = 8

/** A title of up to two lines: the first one full, and the markers always in sight behind the second. */
export function BillTitle({ text, children }: { text: string; children: ReactNode }) {
  const place = useRef<HTMLSpanElement>(null)
  const isShort = text.length <= alwaysFitting
  const [shownText, setShownText] = useState({ first: text, rest: '' })
  // After each drawing: the amount beside the title may have taken some of its room.
  useLayoutEffect(() => {
    const context = ruler()
    if (isShort || !place.current || !context) return
    context.font = getComputedStyle(place.current).font
    const width = pointsOf(place.current.getBoundingClientRect().width)
    const [first, rest] = splitTitle(text, width, (part) => context.measureText(part).width)
    setShownText((shown) => (shown.first === first && shown.rest === rest ? shown : { first, rest }))
  })
  const { first, rest } = isShort ? { first: text, rest: '' } : shownText
  return (
    <span ref={place} className="medium14_333333">
      {rest && <span className={styles.firstLine}>{first}</span>}
      <span className={rest ? styles.title : styles.shortTitle}>
        <span>{rest || first}</span>
        <span className={styles.markers}>{children}</span>
      </span>
    </span>
  )
}
