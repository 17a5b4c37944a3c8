import { pointsOf } from '../../ui/screen'

/** All in pixels. */
const step = 8
const farthest = 160
/** So much of a button has to show beside the entry. */
const leastButton = 30

/**
 * How many points below its place the entry has to lie so that it hides neither words nor buttons; the words of a button
 * if it must be. Nothing changes while something covers the entry.
 */
export function placeBesideControls(entry: HTMLElement, moved: number): number {
  const { left, top, height } = entry.getBoundingClientRect()
  const right = entry.parentElement?.getBoundingClientRect().right ?? left
  if (!entry.contains(document.elementFromPoint(left + height / 2, top + height / 2))) return moved
  const home = top - moved / pointsOf(1)
  let second: number | undefined
  for (let distance = 0; distance < farthest; distance += step)
    for (const way of [distance, -distance]) {
      const hidden = new Set<Element>()
      for (let y = home + way; y < home + way + height; y += step)
        for (let x = left + 1; x < right; x += step)
          for (const element of document.elementsFromPoint(x, y))
            if (!entry.contains(element)) hidden.add(element)
      const isLost = (element: Element) => {
        const button = element.closest('button, a, input')
        return button ? left - button.getBoundingClientRect().left < leastButton : hasWords(element)
      }
      if ([...hidden].some(isLost)) continue
      if (![...hidden].some(hasWords)) return pointsOf(way)
      second ??= way
    }
  return pointsOf(second ?? 0)
}

const hasWords = ({ childNodes }: Element) =>
  [...childNodes].some((node) => node instanceof Text && node.data.trim() !== '')
