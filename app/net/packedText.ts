/** Each packed file begins so, and no JSON does. */
const mark = [0x1f, 0x8b]

/** A long answer of the server comes packed. */
export async function textOfBytes(bytes: Uint8Array<ArrayBuffer>): Promise<string> {
  if (!mark.every((byte, index) => bytes[index] === byte)) return new TextDecoder().decode(bytes)
  // Read by hand: `Response.text` takes five times as long for a stream.
  const parts = new Blob([bytes]).stream().pipeThrough(new DecompressionStream('gzip')).getReader()
  const decoder = new TextDecoder()
  let text = ''
  for (;;) {
    const { done, value } = await parts.read()
    if (done) return text + decoder.decode()
    text += decoder.decode(value, { stream: true })
  }
}
