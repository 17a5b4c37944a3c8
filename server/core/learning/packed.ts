import { brotliCompressSync, brotliDecompressSync } from 'node:zlib'
import { LinearModel, tableSize } from './LinearModel'

/* What was learned, in a file: for each weight how many places it lies behind the last one, and what it is. */

const unit = 1 / 20
const farthest = 255

export function pack(weights: Float32Array): Uint8Array {
  const bytes: number[] = []
  let last = -1
  for (const [place, weight] of weights.entries()) {
    const rounded = Math.max(-127, Math.min(127, Math.round(weight / unit)))
    if (rounded === 0) continue
    for (; place - last > farthest; last += farthest) bytes.push(farthest, 0)
    bytes.push(place - last, rounded & 0xff)
    last = place
  }
  return brotliCompressSync(Uint8Array.from(bytes))
}

export function unpack(packed: Uint8Array): LinearModel {
  const bytes = brotliDecompressSync(packed)
  const weights = new Int8Array(tableSize)
  let place = -1
  for (let index = 0; index < bytes.length; index += 2) {
    place += bytes[index] ?? 0
    weights[place] = bytes[index + 1] ?? 0
  }
  return new LinearModel(weights, unit)
}
