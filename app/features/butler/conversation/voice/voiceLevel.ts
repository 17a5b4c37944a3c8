/** Samples of speech lie near 0: how high the bars of one stand, 0 to 1. */
export const voiceLevelOf = (loudness: number): number => Math.min(1, loudness ** 1.2 * 10)

/** ms */
const restBetween = 200

/** Follows the samples calmly. */
export class VoiceLevel {
  level = 0
  private last = Number.NEGATIVE_INFINITY

  take(loudness: number, now: number): number {
    if (now - this.last < restBetween) return this.level
    this.last = now
    const gap = voiceLevelOf(loudness) - this.level
    if (Math.abs(gap) > 0.01) this.level += 0.3 * gap
    return this.level
  }
}

/** hh:mm:ss */
export function formatRecordingTime(length: number): string {
  const seconds = Math.trunc(length / 1000)
  const parts = [seconds / 3600, (seconds / 60) % 60, seconds % 60]
  return parts.map((part) => String(Math.trunc(part)).padStart(2, '0')).join(':')
}
