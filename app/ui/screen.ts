/** The screen that every length is given for. */
const design = { width: 375, height: 812 }
/** A wider window is a desktop: the phone stands in its middle, with a frame around it. */
const widestPhone = 520
const frameWidth = 10

let height = design.height
let scale = 1

/**
 * Makes the phone fill a phone's screen, or stand in a larger window. The whole frame is scaled, so that a
 * length in a style sheet is a design point on every phone.
 */
export function fitPhone(phone: HTMLElement): void {
  const measure = () => {
    const isPhone = window.innerWidth <= widestPhone
    scale = isPhone
      ? window.innerWidth / design.width
      : Math.min(1, window.innerHeight / (design.height + 2 * frameWidth))
    height = isPhone ? window.innerHeight / scale : design.height
    phone.style.zoom = String(scale)
    phone.style.height = `${height}px`
    phone.dataset.frame = isPhone ? 'screen' : 'window'
  }
  window.addEventListener('resize', measure)
  measure()
}

/** Design points, as all of these. */
export function screenWidth(): number {
  return design.width
}

export function screenHeight(): number {
  return height
}

export function adaptWidth(length: number): number {
  return (screenWidth() * length) / design.width
}

/** A length that shrinks and grows with the height of the screen. */
export function adaptHeight(length: number): number {
  return (height * length) / design.height
}

/** From what a pointer event tells to design points. */
export function pointsOf(pixels: number): number {
  return pixels / scale
}

export interface Place {
  x: number
  y: number
  width: number
  height: number
}

/** Where something lies, from the phone's upper left corner. */
export function placeOnPhone(element: Element): Place {
  const phone = element.closest('#phone')?.getBoundingClientRect()
  const { left, top, width, height } = element.getBoundingClientRect()
  return {
    x: pointsOf(left - (phone?.left ?? 0)),
    y: pointsOf(top - (phone?.top ?? 0)),
    width: pointsOf(width),
    height: pointsOf(height),
  }
}

export function screenHeightScale(): number {
  return height / design.height
}

export function scaledTabBarHeight(): number {
  return 49 * screenHeightScale()
}

/** With the room that the lower edge of a phone needs. */
export function scaledBottomBarHeight(): number {
  return (49 + 34) * screenHeightScale()
}

/** What the phone itself takes of the screen: its status bar above, its home bar below. */
function inset(edge: 'top' | 'bottom'): number {
  const length = getComputedStyle(document.documentElement).getPropertyValue(`--${edge}-inset`)
  return pointsOf(Number.parseFloat(length) || 0)
}

export function topSafeInset(): number {
  return inset('top')
}

export function bottomSafeInset(): number {
  return inset('bottom')
}

/** The room below what stands at the lower edge, given for a phone whose home bar takes 44. */
export function bottomSafeSpacingFrom(base: number): number {
  const taken = bottomSafeInset()
  return taken === 0 ? 20 : base - 44 + taken
}
