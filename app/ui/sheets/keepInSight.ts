import { getLogger } from '../../core/log'
import { animateValue } from '../motion/animateValue'
import { pointsOf, rectOnPhone, screenHeight } from '../screen'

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
  else {
    const from = scroller.scrollTop
    animateValue({ duration: 300, easing: 'cubic-bezier(0, 0, 0.58, 1)' }, (part) => {
      scroller.scrollTop = from + part * pointsOf(way)
    })
  }
}

/** A page stands higher while a sheet would cover the field, as with the phone's own keyboard. Returns what ends it. */
export function liftPage(field: Element, sheet: Element): () => void {
  const page = field.closest('main')
  const { y, height } = rectOnPhone(field)
  const covered = y + height + 12 - (screenHeight() - rectOnPhone(sheet).height)
  if (!page || covered <= 0) return () => {}
  page.style.translate = `0 ${-covered}px`
  return () => {
    page.style.translate = ''
  }
}
