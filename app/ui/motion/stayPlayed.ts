const wereHidden = new WeakSet<Element>()

/**
 * The `ref` of what is hidden for a while, such as a page below another. A browser begins all animations anew in what
 * it shows again: they are over at once.
 */
export function stayPlayed(element: Element | null): (() => void) | undefined {
  if (!element) return
  if (wereHidden.has(element)) {
    for (const animation of element.getAnimations({ subtree: true }))
      if (Number.isFinite(animation.effect?.getComputedTiming().endTime)) animation.finish()
  }
  // Later, because React's strict mode takes a new ref away and gives it back at once.
  return () => queueMicrotask(() => wereHidden.add(element))
}
