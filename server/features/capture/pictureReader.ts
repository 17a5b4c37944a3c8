import { answerQuestions } from '../../core/answerQuestions'

interface Library {
  default: { create(options: object): Promise<{ detect(picture: Buffer): Promise<{ text: string }[]> }> }
}
interface Pictures {
  default(path: string): {
    metadata(): Promise<{ width: number; height: number }>
    rotate(): { resize(size: { width: number }): { png(): { toBuffer(): Promise<Buffer> } } }
  }
}

// Both are optional, so the compiler must not look for them.
const [library, pictures]: string[] = ['@gutenye/ocr-node', 'sharp']
const { default: Ocr } = (await import(library as string)) as Library
const { default: open } = (await import(pictures as string)) as Pictures
/** More threads only wait for each other, and take the server's time. */
const reader = await Ocr.create({ onnxOptions: { intraOpNumThreads: 1, interOpNumThreads: 1 } })

/** Of a phone's screen: with more, a minus gets lost. */
const width = 560

/** A small file may hold ever so much. A long screenshot has the height of five or six screens. */
const mostPixels = 30_000_000
const longestShape = 12

async function linesOf(path: string): Promise<string[] | null> {
  const { width: across, height: down } = await open(path).metadata()
  const [long, short] = [Math.max(across, down), Math.min(across, down)]
  if (long * short > mostPixels || long > short * longestShape) return null
  const lines = await reader.detect(await open(path).rotate().resize({ width }).png().toBuffer())
  return lines.map(({ text }) => text)
}

/** A process of its own. Gets the path of a picture, gives its lines from top to bottom; null when it can't be read. */
answerQuestions((path: string) => linesOf(path).catch(() => null))
