import { pointsOf } from '../../ui/screen'
import type { ChannelMethods } from '../bridge'
import { PanelSetting } from '../PanelSetting'

export const capturesNothing = new PanelSetting('capture.nothing', false)

/** As sharp as on a phone's screen. */
const pixelsPerPoint = 3

/** Takes pictures of parts of the screen: a browser can't, so they are drawn a second time. */
export const captureChannel: ChannelMethods = {
  async png(element: HTMLElement) {
    if (capturesNothing.value) return null
    const frame = element.getBoundingClientRect()
    const canvas = document.createElement('canvas')
    canvas.width = Math.round(pointsOf(frame.width) * pixelsPerPoint)
    canvas.height = Math.round(pointsOf(frame.height) * pixelsPerPoint)
    const context = canvas.getContext('2d')
    if (!context) return null
    context.scale(pixelsPerPoint, pixelsPerPoint)
    await new Painter(context, frame).paint(element)
    return new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'))
  },
}

/** Knows what cards of text need: plain and rounded grounds, pictures, drawings and texts. */
class Painter {
  constructor(
    private readonly context: CanvasRenderingContext2D,
    private readonly frame: DOMRect,
  ) {}

  async paint(element: Element): Promise<void> {
    const style = getComputedStyle(element)
    const { x, y, width, height } = this.placeOf(element)
    this.context.fillStyle = style.backgroundColor
    this.context.beginPath()
    this.context.roundRect(x, y, width, height, Number.parseFloat(style.borderRadius) || 0)
    this.context.fill()
    if (element instanceof HTMLImageElement || element instanceof SVGElement) {
      const picture = element instanceof SVGElement ? pictureOf(element, width, height) : element
      await picture.decode()
      this.context.drawImage(picture, x, y, width, height)
      return
    }
    for (const child of element.childNodes) {
      if (child instanceof Text) this.write(child, style)
      if (child instanceof Element) await this.paint(child)
    }
  }

  /** Each character where the browser has put it: lines, columns and spaces come out the same. */
  private write(text: Text, style: CSSStyleDeclaration): void {
    const range = document.createRange()
    this.context.font = `${style.fontWeight} ${style.fontSize} ${style.fontFamily}`
    this.context.fillStyle = style.color
    for (const { segment, index } of new Intl.Segmenter().segment(text.data)) {
      range.setStart(text, index)
      range.setEnd(text, index + segment.length)
      const { x, y, height } = this.placeOf(range)
      const { fontBoundingBoxAscent, fontBoundingBoxDescent } = this.context.measureText(segment)
      this.context.fillText(segment, x, y + (height + fontBoundingBoxAscent - fontBoundingBoxDescent) / 2)
    }
  }

  private placeOf(thing: Element | Range) {
    const { left, top, width, height } = thing.getBoundingClientRect()
    return {
      x: pointsOf(left - this.frame.left),
      y: pointsOf(top - this.frame.top),
      width: pointsOf(width),
      height: pointsOf(height),
    }
  }
}

function pictureOf(drawing: SVGElement, width: number, height: number): HTMLImageElement {
  const copy = drawing.cloneNode(true) as SVGElement
  copy.setAttribute('width', String(width))
  copy.setAttribute('height', String(height))
  const picture = new Image()
  picture.src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(copy))}`
  return picture
}
