/** The screen that every length is given for. */
const design = { width: 375, height: 812 }
/** A wider window is a tablet's or a desktop's: the phone stands in its middle, with a frame around it. */
const widestPhone = 520
const frameWidth = 10
/** Beside the phone, where the window has room for it. */
const panel = { width: 320, besideFrom: 760 }
/** Whoever enlarges a page makes its window smaller: from here on the phone grows, and the window scrolls. */
const smallestInWindow = 0.72

let height = design.height
let scale = 1

/**
 * Makes the phone fill a phone's screen, or stand in a larger window. The whole frame is scaled, so that a
 * length in a style sheet is a design point on every phone.
 */
export function fitPhone(phone: HTMLElement): void {
  const measure = () => {
    const { innerWidth, innerHeight, screen } = window
    const isPhone = innerWidth <= widestPhone
    // An enlarged page has a small screen too, in some browsers, but a mouse.
    const isHeld = matchMedia('(pointer: coarse)').matches
    const isSideways = !isPhone && isHeld && Math.min(screen.width, screen.height) <= widestPhone
    phone.dataset.frame = isPhone ? 'screen' : isSideways ? 'sideways' : 'window'
    // The page asks to turn the phone, and what lies below it stays as it is.
    if (isSideways) return
    const room = innerWidth - (innerWidth < panel.besideFrom ? 0 : panel.width)
    scale = isPhone
      ? innerWidth / design.width
      : Math.max(
          smallestInWindow,
          Math.min(room / (design.width + 4 * frameWidth), innerHeight / (design.height + 2 * frameWidth)),
        )
    height = isPhone ? innerHeight / scale : design.height
    phone.style.zoom = String(scale)
    phone.style.height = `${height}px`
  }
  if (!('currentCSSZoom' in phone)) tellPixels(phone)
  window.addEventListener('resize', measure)
  measure()
}

/** Before 26.4 Safari tells the places of what is scaled in design points. Here they are told in pixels, as elsewhere. */
function tellPixels(phone: HTMLElement): void {
  for (const { prototype } of [Element, Range]) {
    const told = prototype.getBoundingClientRect
    prototype.getBoundingClientRect = function (this: Element | Range) {
      const { x, y, width, height } = told.call(this)
      const by = phone.contains(this instanceof Range ? this.startContainer : this) ? scale : 1
      return new DOMRect(x * by, y * by, width * by, height * by)
    }
  }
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

export interface Rect {
  x: number
  y: number
  width: number
  height: number
}

/** Where something lies, from the phone's upper left corner. */
export function rectOnPhone(element: Element): Rect {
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
