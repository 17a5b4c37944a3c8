import type { ChannelMethods } from '../bridge'
import { PanelSetting } from '../PanelSetting'

export const capturesNothing = new PanelSetting('capture.nothing', false)

/** As sharp as on a phone's screen. */
const pixelsPerPoint = 3
const ellipsis = '…'
/** ms: so long a part may still be drawing itself. */
const longestWait = 5000

/** Takes pictures of parts of the screen: a browser can't, so they are drawn a second time. */
export const captureChannel: ChannelMethods = {
  async png(element: HTMLElement) {
    if (capturesNothing.value) return null
    const latest = Date.now() + longestWait
    while (element.querySelector('[aria-busy=true]') && Date.now() < latest)
      await new Promise(requestAnimationFrame)
    const canvas = document.createElement('canvas')
    canvas.width = Math.round(element.offsetWidth * pixelsPerPoint)
    canvas.height = Math.round(element.offsetHeight * pixelsPerPoint)
    const context = canvas.getContext('2d')
    if (!context) return null
    context.scale(pixelsPerPoint, pixelsPerPoint)
    await new Painter(context, element).paint(element)
    return new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'))
  },
}

interface Box {
  x: number
  y: number
  width: number
  height: number
}

/** Knows what cards of text need: grounds, also rounded and with a gradient, pictures, drawings, texts, and turns. */
class Painter {
  /** The phone is scaled to its window, and what is shown may be scaled again. The picture isn't. */
  private readonly scale: number
  /** What has turned the place where something is drawn just now, and how far altogether. */
  private turn = { matrix: new DOMMatrix(), angle: 0 }

  constructor(
    private readonly context: CanvasRenderingContext2D,
    private readonly whole: HTMLElement,
  ) {
    this.scale = whole.getBoundingClientRect().width / whole.offsetWidth
  }

  async paint(element: Element): Promise<void> {
    const style = getComputedStyle(element)
    const degrees = Number.parseFloat(style.rotate) || 0
    if (degrees === 0) return this.paintStraight(element, style)
    const { context, turn } = this
    const angle = degrees * (Math.PI / 180)
    const { x, y } = this.middleOf(this.boxOf(element))
    const own = new DOMMatrix().translate(x, y).rotate(degrees).translate(-x, -y)
    this.turn = { matrix: turn.matrix.multiply(own), angle: turn.angle + angle }
    context.save()
    context.transform(own.a, own.b, own.c, own.d, own.e, own.f)
    await this.paintStraight(element, style)
    context.restore()
    this.turn = turn
  }

  private async paintStraight(element: Element, style: CSSStyleDeclaration): Promise<void> {
    const { context } = this
    const box = this.placeOf(element)
    const shape = new Path2D()
    shape.roundRect(box.x, box.y, box.width, box.height, radiusOf(style, box))
    context.fillStyle = this.groundOf(style, box)
    context.fill(shape)
    context.save()
    if (style.overflow !== 'visible') context.clip(shape)
    if (element instanceof HTMLImageElement) await this.drawPicture(element, box, style.objectFit)
    else if (element instanceof SVGElement) await this.drawPicture(pictureOf(element, box), box)
    else
      for (const child of element.childNodes) {
        if (child instanceof Text) this.write(child, style)
        if (child instanceof Element) await this.paint(child)
      }
    context.restore()
  }

  /** A colour, or one that runs into others from top to bottom. */
  private groundOf({ backgroundColor, backgroundImage }: CSSStyleDeclaration, { y, height }: Box) {
    const colors = backgroundImage.startsWith('linear-gradient') && backgroundImage.match(/rgba?\([^)]*\)/g)
    if (!colors) return backgroundColor
    const gradient = this.context.createLinearGradient(0, y, 0, y + height)
    for (const [index, color] of colors.entries()) gradient.addColorStop(index / (colors.length - 1), color)
    return gradient
  }

  private async drawPicture(picture: HTMLImageElement, box: Box, fit = 'fill'): Promise<void> {
    const isThere = await picture.decode().then(
      () => true,
      () => false,
    )
    // Something else stands in for one that didn't come.
    if (!isThere) return
    const { x, y, width, height } = fit === 'fill' ? box : fitted(picture, box, fit)
    this.context.drawImage(picture, x, y, width, height)
  }

  /** Each character where the browser has put it: lines, columns and spaces come out the same. */
  private write(text: Text, style: CSSStyleDeclaration): void {
    const range = document.createRange()
    this.context.font = `${style.fontWeight} ${style.fontSize} ${style.fontFamily}`
    this.context.fillStyle = style.color
    const end = this.endOf(text.parentElement, style)
    for (const { segment, index } of new Intl.Segmenter().segment(text.data)) {
      range.setStart(text, index)
      range.setEnd(text, index + segment.length)
      const { x, y, width, height } = this.placeOf(range)
      const {
        fontBoundingBoxAscent,
        fontBoundingBoxDescent,
        width: drawn,
      } = this.context.measureText(segment)
      const isCut = x + width > end
      const middle = y + (height + fontBoundingBoxAscent - fontBoundingBoxDescent) / 2
      // A canvas has no figures of equal width: each stands in the middle of its place.
      const gap = /\d/.test(segment) ? (width - drawn) / 2 : 0
      this.context.fillText(isCut ? ellipsis : segment, x + gap, middle)
      if (isCut) return
    }
  }

  /** How far a line goes that is too long and says so. */
  private endOf(line: Element | null, { textOverflow }: CSSStyleDeclaration): number {
    if (!line || textOverflow !== 'ellipsis' || line.scrollWidth <= line.clientWidth)
      return Number.POSITIVE_INFINITY
    const { x, width } = this.placeOf(line)
    return x + width - this.context.measureText(ellipsis).width
  }

  /** Where something would lie if nothing were turned. */
  private placeOf(thing: Element | Range): Box {
    const box = this.boxOf(thing)
    if (this.turn.angle === 0) return box
    // The box around a turned rectangle has the same middle and is larger.
    const { x, y } = this.middleOf(box)
    const [cos, sin] = [Math.cos(this.turn.angle), Math.abs(Math.sin(this.turn.angle))]
    const width = (box.width * cos - box.height * sin) / (cos * cos - sin * sin)
    const height = (box.height * cos - box.width * sin) / (cos * cos - sin * sin)
    return { x: x - width / 2, y: y - height / 2, width, height }
  }

  private middleOf({ x, y, width, height }: Box): DOMPoint {
    return new DOMPoint(x + width / 2, y + height / 2).matrixTransform(this.turn.matrix.inverse())
  }

  private boxOf(thing: Element | Range): Box {
    const { left, top, width, height } = thing.getBoundingClientRect()
    // The page may move while pictures come.
    const frame = this.whole.getBoundingClientRect()
    return {
      x: (left - frame.left) / this.scale,
      y: (top - frame.top) / this.scale,
      width: width / this.scale,
      height: height / this.scale,
    }
  }
}

function radiusOf({ borderRadius }: CSSStyleDeclaration, { width, height }: Box): number {
  const radius = Number.parseFloat(borderRadius) || 0
  return borderRadius.includes('%') ? (Math.min(width, height) * radius) / 100 : radius
}

/** In its own proportions: "cover" leaves no gap, any other fit cuts nothing off. */
function fitted({ naturalWidth, naturalHeight }: HTMLImageElement, box: Box, fit: string): Box {
  const scales = [box.width / naturalWidth, box.height / naturalHeight]
  const scale = fit === 'cover' ? Math.max(...scales) : Math.min(...scales)
  const [width, height] = [naturalWidth * scale, naturalHeight * scale]
  return { x: box.x + (box.width - width) / 2, y: box.y + (box.height - height) / 2, width, height }
}

function pictureOf(drawing: SVGElement, { width, height }: Box): HTMLImageElement {
  const copy = drawing.cloneNode(true) as SVGElement
  // Safari draws nothing that is lower than 1.
  copy.setAttribute('width', String(Math.max(1, width)))
  copy.setAttribute('height', String(Math.max(1, height)))
  const picture = new Image()
  picture.src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(copy))}`
  return picture
}
