/** Without a movement for so long, and without a finger, a list has come to rest. */
const restsAfter = 100

/** Safari tells the end of scrolling only since 26.2: for an older one it is told from here. */
export function tellScrollEnd(): void {
  if ('onscrollend' in window) return
  const timers = new Map<EventTarget, ReturnType<typeof setTimeout>>()
  let fingers = 0
  const countFingers = ({ touches }: TouchEvent) => {
    fingers = touches.length
  }
  const wait = (list: EventTarget) => {
    clearTimeout(timers.get(list))
    timers.set(list, setTimeout(end, restsAfter, list))
  }
  const end = (list: EventTarget) => {
    if (fingers > 0) return wait(list)
    timers.delete(list)
    list.dispatchEvent(new Event('scrollend'))
  }
  for (const type of ['touchstart', 'touchend', 'touchcancel'] as const) {
    document.addEventListener(type, countFingers, { capture: true, passive: true })
  }
  document.addEventListener('scroll', ({ target }) => target && wait(target), true)
}
