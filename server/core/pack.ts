import { promisify } from 'node:util'
import { gzip, type InputType, type ZlibOptions } from 'node:zlib'

const packed = promisify<InputType, ZlibOptions, Buffer<ArrayBuffer>>(gzip)

/** What somebody has written for that takes ten times as long at the usual level, and everybody's files wait for the same threads. */
export const pack = (text: string) => packed(text, { level: 2 })
