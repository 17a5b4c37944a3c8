import { type KeyboardEvent as ReactKeyboardEvent, type RefObject, useEffect, useRef } from 'react'

const isShown = (element: Element) => element.getClientRects().length > 0

/**
 * For a page, a sheet, whatever lies above the others for a while. When it comes it takes the focus, so that its name is
 * told, unless a field on it has it already to be typed in. When it is on top again, what had the focus there gets it
 * back. Whoever taps sees nothing of it.
 */
export function useLayerFocus(layer: RefObject<HTMLElement | null>, isOnTop: boolean): void {
  const last = useRef<Element | null>(null)
  useEffect(() => {
    const note = ({ target }: Event) => {
      last.current =
        target instanceof Element ? target.closest('button, a, input, textarea, [tabindex]') : null
    }
    const element = layer.current
    // Safari gives no focus to a button that is tapped.
    for (const type of ['focusin', 'click']) element?.addEventListener(type, note)
    return () => {
      for (const type of ['focusin', 'click']) element?.removeEventListener(type, note)
    }
  }, [layer])
  useEffect(() => {
    const element = layer.current
    if (!isOnTop || !element) return
    const { current: former } = last
    const isNew = !element.contains(document.activeElement)
    const isBack = isNew && former !== null && element.contains(former) && isShown(former)
    const endFirstMoment = isBack && dropSecondKey(element)
    if (isNew) takeFocus(isBack ? former : namedPartOf(element))
    // What has it may go: a bill that is deleted, or what shows while a page loads.
    const changes = new MutationObserver(() => {
      const isLost = last.current?.isConnected === false && document.activeElement === document.body
      if (isLost) takeFocus(namedPartOf(element))
    })
    changes.observe(element, { childList: true, subtree: true })
    return () => {
      changes.disconnect()
      if (endFirstMoment) endFirstMoment()
    }
  }, [layer, isOnTop])
}

/** ms */
const firstMoment = 300

/** As with a touch, what an impatient Enter presses a second time was meant for what lay there before. */
function dropSecondKey(layer: HTMLElement): () => void {
  const backAt = performance.now()
  const press = (event: KeyboardEvent) => {
    if (event.key === 'Enter' && (event.repeat || event.timeStamp - backAt < firstMoment))
      event.preventDefault()
    else layer.removeEventListener('keydown', press)
  }
  layer.addEventListener('keydown', press)
  return () => layer.removeEventListener('keydown', press)
}

/** Of a page with tabs it is what holds them all. */
function namedPartOf(layer: HTMLElement): Element {
  const parts = layer.querySelectorAll(':scope > [tabindex], main')
  return [...parts].find(isShown) ?? layer
}

function takeFocus(element: Element): void {
  // In a field it would open the phone's keyboard: what is around it leads there.
  const opensKeyboard = element.matches('input, textarea') && matchMedia('(pointer: coarse)').matches
  const taker = opensKeyboard ? element.parentElement : element
  if (!(taker instanceof HTMLElement)) return
  if (taker.tabIndex < 0) taker.tabIndex = -1
  taker.focus({ preventScroll: true })
}

/** After the last thing in a dialog the browser would go on behind the phone. */
export function keepTabInside(event: ReactKeyboardEvent<HTMLElement>): void {
  if (event.key !== 'Tab') return
  const dialog = event.currentTarget
  const stops = [...dialog.querySelectorAll<HTMLElement>('*')].filter(
    (element) => element.tabIndex >= 0 && !element.matches(':disabled, [inert] *') && isShown(element),
  )
  const [from, to] = event.shiftKey ? [stops.at(0), stops.at(-1)] : [stops.at(-1), stops.at(0)]
  const { activeElement } = document
  if (activeElement !== from && !(event.shiftKey && activeElement === dialog)) return
  event.preventDefault()
  to?.focus()
}
