import type { PictureArea, Size } from './pictureFile'

/** How much closer than the largest cut one can get. */
const closest = 4

const within = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most)

/** The largest cut of that shape, from the middle of the picture. */
export function largestArea(picture: Size, aspectRatio: number): PictureArea {
  const width = Math.min(picture.width, picture.height * aspectRatio)
  const height = width / aspectRatio
  return { x: (picture.width - width) / 2, y: (picture.height - height) / 2, width, height }
}

/** Moved by a share of its own size, and never beyond the picture. */
export function movedArea(area: PictureArea, picture: Size, right: number, down: number): PictureArea {
  return {
    ...area,
    x: within(area.x + right * area.width, 0, picture.width - area.width),
    y: within(area.y + down * area.height, 0, picture.height - area.height),
  }
}

/** Closer by the factor. What lies at the place, told as a share of the area from its upper left, stays there. */
export function zoomedArea(
  area: PictureArea,
  picture: Size,
  factor: number,
  place: { x: number; y: number },
): PictureArea {
  const most = largestArea(picture, area.width / area.height).width
  const width = within(area.width / factor, most / closest, most)
  const height = (width * area.height) / area.width
  const x = area.x + place.x * (area.width - width)
  const y = area.y + place.y * (area.height - height)
  return movedArea({ x, y, width, height }, picture, 0, 0)
}
