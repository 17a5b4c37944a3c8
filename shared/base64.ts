declare global {
  interface Uint8ArrayConstructor {
    /** In newer browsers. */
    fromBase64?(text: string): Uint8Array<ArrayBuffer>
  }
}

export function bytesFromBase64(text: string): Uint8Array<ArrayBuffer> {
  return Uint8Array.fromBase64?.(text) ?? bytesOfAscii(atob(text))
}

/**
 * A byte for each character. A plain loop: for the half megabyte of a full month `Uint8Array.from` and `TextEncoder`
 * take ten times as long.
 */
export function bytesOfAscii(text: string): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(text.length)
  for (let index = 0; index < text.length; index += 1) bytes[index] = text.charCodeAt(index)
  return bytes
}

export function base64FromBytes(bytes: Uint8Array): string {
  let binary = ''
  // In pieces: a long argument list overflows the stack.
  for (let start = 0; start < bytes.length; start += 0x8000) {
    binary += String.fromCharCode(...bytes.subarray(start, start + 0x8000))
  }
  return btoa(binary)
}
