import { isMotionReduced } from './isMotionReduced'

/** One jump; one that still goes on begins anew. */
export function bounce(element: Element): void {
  if (isMotionReduced()) return
  stopBounce(element)
  const jump = [
    { translate: '0', easing: 'ease-out' },
    { translate: '0 -30px', offset: 0.4, easing: 'ease-in' },
    { translate: '0' },
  ]
  element.animate(jump, { id: 'bounce', duration: 500 })
}

export function stopBounce(element: Element): void {
  for (const animation of element.getAnimations()) if (animation.id === 'bounce') animation.cancel()
}
