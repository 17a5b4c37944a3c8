/** So many random bytes, each as two characters. */
export function randomHex(length: number): string {
  const bytes = Array.from(crypto.getRandomValues(new Uint8Array(length)))
  return bytes.map((byte) => byte.toString(16).padStart(2, '0')).join('')
}
