/** What files of a type begin with: texts and where they stand. */
const beginnings: [mediaType: string, ...marks: [at: number, text: string][]][] = [
  ['image/png', [0, '\x89PNG']],
  ['image/jpeg', [0, '\xff\xd8\xff']],
  ['image/gif', [0, 'GIF8']],
  ['image/webp', [0, 'RIFF'], [8, 'WEBP']],
  ['image/bmp', [0, 'BM']],
  ['image/avif', [4, 'ftypavif']],
  ['image/heic', [4, 'ftyphei']],
  ['audio/wav', [0, 'RIFF'], [8, 'WAVE']],
  ['audio/mp3', [0, 'ID3']],
  ['audio/mp3', [0, '\xff\xfb']],
  ['audio/aac', [0, '\xff\xf1']],
  ['audio/m4a', [4, 'ftypM4A']],
  ['audio/ogg', [0, 'OggS']],
  ['video/mp4', [4, 'ftyp']],
  ['video/webm', [0, '\x1a\x45\xdf\xa3']],
  ['application/pdf', [0, '%PDF']],
  ['application/zip', [0, 'PK\x03\x04']],
]

/** Enough of a file to know it by. */
export const headLength = 16

/** The media type of a file by its first bytes; none when they say nothing. */
export function mediaTypeOf(head: Uint8Array): string | null {
  const text = String.fromCharCode(...head)
  const found = beginnings.find(([, ...marks]) => marks.every(([at, mark]) => text.startsWith(mark, at)))
  return found?.[0] ?? null
}
