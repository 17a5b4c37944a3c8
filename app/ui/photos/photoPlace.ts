import { screenHeight, screenWidth } from '../screen'
import type { Size } from './pictureFile'
import type { Point } from './useFingers'

/** Where the middle of a photo lies, seen from the middle of the screen, and how much larger it is than fitted in. */
interface PhotoPlace extends Point {
  scale: number
}

export const fitted: PhotoPlace = { scale: 1, x: 0, y: 0 }

/** Never smaller than the whole photo, never larger than what fills the screen. What lies at `around` stays there. */
export function zoomedPhoto(
  { scale, x, y }: PhotoPlace,
  photo: Size,
  factor: number,
  around: Point,
): PhotoPlace {
  const { width, height } = fittedSize(photo)
  const largest = Math.max(screenWidth() / width, screenHeight() / height)
  const next = limited(scale * factor, 1, largest)
  const grown = next / scale
  const moved = { scale: next, x: around.x + (x - around.x) * grown, y: around.y + (y - around.y) * grown }
  return pannedPhoto(moved, photo, 0, 0)
}

/** Its edges stop at those of the screen. */
export function pannedPhoto({ scale, x, y }: PhotoPlace, photo: Size, dx: number, dy: number): PhotoPlace {
  const { width, height } = fittedSize(photo)
  const [roomX, roomY] = [(width * scale - screenWidth()) / 2, (height * scale - screenHeight()) / 2]
  return { scale, x: limited(x + dx, -roomX, roomX), y: limited(y + dy, -roomY, roomY) }
}

function fittedSize({ width, height }: Size): Size {
  const scale = Math.min(screenWidth() / width, screenHeight() / height)
  return { width: width * scale, height: height * scale }
}

/** The middle of both limits when there is no room between them. */
function limited(value: number, least: number, most: number): number {
  return least < most ? Math.min(Math.max(value, least), most) : (least + most) / 2
}
