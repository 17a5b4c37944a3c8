import type { Page } from 'playwright-core'

/** What a camera writes behind the first two bytes: the picture lies on its side and is to be turned right. */
const turnedRight = Buffer.from(
  'ffe10022 457869660000 4d4d002a00000008 0001 0112 0003 00000001 00060000 00000000'.replaceAll(' ', ''),
  'hex',
)

/** A photo of 12 megapixels, as a phone held upright takes it: its upper half is red, its lower half blue. */
export async function phonePhoto(page: Page) {
  const lying = await page.evaluate(() => {
    const canvas = document.createElement('canvas')
    canvas.width = 4032
    canvas.height = 3024
    const context = canvas.getContext('2d')
    for (const [side, color] of ['red', 'blue'].entries()) {
      if (context) context.fillStyle = color
      context?.fillRect(side * 2016, 0, 2016, 3024)
    }
    return canvas.toDataURL('image/jpeg').split(',')[1] ?? ''
  })
  const jpeg = Buffer.from(lying, 'base64')
  const buffer = Buffer.concat([jpeg.subarray(0, 2), turnedRight, jpeg.subarray(2)])
  return { name: 'photo.jpg', mimeType: 'image/jpeg', buffer }
}

/** Two seconds of green. */
export async function phoneVideo(page: Page) {
  const film = await page.evaluate(async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 320, height: 240 })
    const context = canvas.getContext('2d')
    const recorder = new MediaRecorder(canvas.captureStream(20), { mimeType: 'video/webm' })
    const pieces: Blob[] = []
    recorder.ondataavailable = ({ data }) => pieces.push(data)
    recorder.start()
    const end = Date.now() + 2000
    while (Date.now() < end) {
      if (context) context.fillStyle = `rgb(0 ${200 + (Date.now() % 50)} 0)`
      context?.fillRect(0, 0, 320, 240)
      await new Promise((done) => setTimeout(done, 50))
    }
    const hasEnded = new Promise((done) => {
      recorder.onstop = done
    })
    recorder.stop()
    await hasEnded
    const reader = new FileReader()
    reader.readAsDataURL(new Blob(pieces))
    await new Promise((done) => {
      reader.onload = done
    })
    return String(reader.result).split(',')[1] ?? ''
  })
  return { name: 'film.webm', mimeType: 'video/webm', buffer: Buffer.from(film, 'base64') }
}

/** Whether that photo is somewhere in a PNG: red above blue. */
export function showsPhoto(page: Page, png: Buffer): Promise<boolean> {
  return page.evaluate(async (picture) => {
    const image = new Image()
    image.src = `data:image/png;base64,${picture}`
    await image.decode()
    const { width, height } = image
    const context = new OffscreenCanvas(width, height).getContext('2d')
    context?.drawImage(image, 0, 0)
    const column = context?.getImageData(width / 2, 0, 1, height).data ?? []
    const shades = Array.from({ length: height }, (_, y) => [...column.slice(4 * y, 4 * y + 3)])
    const red = shades.findIndex(([red = 0, green = 0, blue = 0]) => red > 200 && green + blue < 60)
    const blue = shades.findLastIndex(([red = 0, green = 0, blue = 0]) => blue > 200 && red + green < 60)
    return 0 < red && red < blue
  }, png.toString('base64'))
}
