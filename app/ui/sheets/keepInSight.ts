import { getLogger } from '../../core/log'
import { pointsOf } from '../screen'

export interface RowInSight {
  row: HTMLElement
  /** The list that the row is in. */
  scroller: HTMLElement
  /** Free above the sheet. */
  gap?: number
}

/** Scrolls just so far that the row lies between the top of its list and the sheet; not at all when it does. */
export function keepInSight({ row, scroller, gap = 0 }: RowInSight, sheet: HTMLElement): void {
  const { top, bottom } = row.getBoundingClientRect()
  const above = scroller.getBoundingClientRect().top - top
  const below = bottom + gap - sheet.getBoundingClientRect().top
  const way = above > 0 ? -above : Math.max(0, below)
  if (way === 0) getLogger('KeyboardInputSheet').info('目标元素已在理想位置，无需滚动')
  else scroller.scrollBy({ top: pointsOf(way), behavior: 'smooth' })
}
