import { isMotionReduced } from '../motion/isMotionReduced'
import { pointsOf } from '../screen'

/** Lets a photo grow out of the picture that bears its tag, as `data-photo-tag`, on the page below. */
export function comeFromThumbnail(photo: Element, tag: string): void {
  if (isMotionReduced()) return
  const thumbnails = document.querySelectorAll(`[data-photo-tag="${CSS.escape(tag)}"]`)
  const from = [...thumbnails].map((one) => one.getBoundingClientRect()).findLast(({ width }) => width > 0)
  if (!from) return
  const to = photo.getBoundingClientRect()
  const x = pointsOf(from.left + from.width / 2 - to.left - to.width / 2)
  const y = pointsOf(from.top + from.height / 2 - to.top - to.height / 2)
  const start = `translate(${x}px, ${y}px) scale(${from.width / to.width})`
  photo.animate({ transform: [start, 'none'] }, { duration: 300, easing: 'cubic-bezier(0.2, 0.7, 0.3, 1)' })
}
