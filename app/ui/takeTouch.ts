/**
 * The touch that is under way has done its work: the click that the browser makes of it at its end reaches nobody,
 * whatever lies under the finger by then. Call it where something acts before the click, or closes by a touch beside it.
 */
export function takeTouch(): void {
  const stop = (event: MouseEvent) => {
    // The keyboard clicks without a touch.
    if (event.detail === 0) return
    event.stopPropagation()
    event.preventDefault()
  }
  window.addEventListener('click', stop, true)
  window.addEventListener('pointerdown', () => window.removeEventListener('click', stop, true), {
    capture: true,
    once: true,
  })
}
