import type { Placing, Pose } from './Pose'

interface StringedPart {
  name: string
  element: Element
  /** What it has when a pose says nothing. */
  rest: Required<Placing>
  shown: Required<Placing>
  before: Required<Placing>
}

/** Moves the parts of a drawing, and glides from one movement to the next. */
export class Puppet {
  private readonly parts: StringedPart[]

  constructor(drawing: Element) {
    this.parts = [...drawing.querySelectorAll('[data-part]')].map((element) => {
      const opacity = element.hasAttribute('data-hidden') ? 0 : 1
      const rest = { x: 0, y: 0, turn: 0, scaleX: 1, scaleY: 1, opacity }
      return { name: element.getAttribute('data-part') ?? '', element, rest, shown: rest, before: rest }
    })
  }

  /** What is shown now is where the next movement comes from. */
  leavePose(): void {
    for (const part of this.parts) part.before = part.shown
  }

  /**
   * Gives how far the part went that has moved most, in points or degrees.
   * @param share how much of the pose shows; the rest is still the one that was left
   */
  take(pose: Pose, share = 1): number {
    let farthest = 0
    for (const part of this.parts) {
      const placing = { ...part.rest, ...pose[part.name] }
      const shown = share < 1 ? between(part.before, placing, share) : placing
      farthest = Math.max(farthest, distance(part.shown, shown))
      part.shown = shown
      place(part.element, shown)
    }
    return farthest
  }
}

/** A part is some 40 points wide and high. */
const distance = (from: Required<Placing>, to: Required<Placing>) =>
  Math.max(
    Math.abs(to.x - from.x),
    Math.abs(to.y - from.y),
    Math.abs(to.turn - from.turn),
    40 * Math.abs(to.scaleX - from.scaleX),
    40 * Math.abs(to.scaleY - from.scaleY),
    40 * Math.abs(to.opacity - from.opacity),
  )

function between(from: Required<Placing>, to: Required<Placing>, share: number): Required<Placing> {
  const blend = (key: keyof Placing) => from[key] + (to[key] - from[key]) * share
  return {
    x: blend('x'),
    y: blend('y'),
    turn: blend('turn'),
    scaleX: blend('scaleX'),
    scaleY: blend('scaleY'),
    opacity: blend('opacity'),
  }
}

function place(element: Element, { x, y, turn, scaleX, scaleY, opacity }: Required<Placing>): void {
  write(element, 'opacity', short(opacity))
  if (opacity < 0.01) return
  const transform = `translate(${short(x)} ${short(y)}) rotate(${short(turn)}) scale(${short(scaleX)} ${short(scaleY)})`
  write(element, 'transform', transform)
}

/** Only changes make the browser draw. */
function write(element: Element, name: string, value: string): void {
  if (element.getAttribute(name) !== value) element.setAttribute(name, value)
}

const short = (value: number) => String(Math.round(value * 1000) / 1000)
