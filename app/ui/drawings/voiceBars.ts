/** Half the height of each sound bar, at a moment of the wave (0 to 1). */
export function voiceBars(width: number, height: number, phase: number, amplitude: number): number[] {
  const count = Math.floor((width + 4) / 6)
  const half = height / 2
  const middle = (count - 1) / 2
  return Array.from({ length: count }, (_, bar) => {
    // A single bar is the middle one.
    const place = middle === 0 ? 0 : (bar - middle) / middle
    const distance = Math.abs(place)
    const local = (((phase - distance * 0.24) % 1) + 1) % 1
    const length = waveShape(local, distance) * (1 - distance * 0.34) * half * amplitude
    return Math.max(0.14 * half, Math.min(half, length))
  })
}

function waveShape(phase: number, distance: number): number {
  const slow = Math.sin(2.6 * Math.PI * phase - 2 * Math.PI * distance) * 0.76
  const fast = Math.sin(5.2 * Math.PI * phase - 4 * Math.PI * distance) * 0.24 * 0.38
  const height = Math.max(0, Math.min(1, (slow + fast) * 0.5 + 0.5))
  return height ** 2 * (3 - 2 * height)
}
