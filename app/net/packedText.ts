/** Each packed file begins so, and no JSON does. */
const mark = [0x1f, 0x8b]

/** A long answer of the server comes packed. */
export async function textOfBytes(bytes: Uint8Array<ArrayBuffer>): Promise<string> {
  if (!mark.every((byte, index) => bytes[index] === byte)) return new TextDecoder().decode(bytes)
  const text = new Blob([bytes]).stream().pipeThrough(new DecompressionStream('gzip'))
  return new Response(text).text()
}
