/** FNV-1a, mixed once more so that its lower bits differ too. */
export function hashOf(text: string): number {
  let hash = 0x811c9dc5
  for (let place = 0; place < text.length; place += 1)
    hash = Math.imul(hash ^ text.charCodeAt(place), 0x01000193)
  hash = Math.imul(hash ^ (hash >>> 15), 0x2c1b3c6d)
  return (hash ^ (hash >>> 12)) >>> 0
}

/** Large enough that few clues share a place. */
export const tableSize = 2 ** 22

/** Of those that are being collected: one answer's come after another's. */
const known = new Set<number>()

/** What speaks for or against an answer, each with how loudly it is said. */
export class Clues {
  places: number[] = []
  volumes: number[] = []

  constructor() {
    known.clear()
  }

  /** Said again, it counts no more. */
  addOnce(clue: string, volume = 1): void {
    const place = hashOf(clue) % tableSize
    if (known.has(place)) return
    known.add(place)
    this.places.push(place)
    this.volumes.push(volume)
  }

  add(clue: string, volume = 1): void {
    const place = hashOf(clue) % tableSize
    this.places.push(place)
    this.volumes.push(volume)
  }

  keep(isKept: (place: number) => boolean): void {
    const kept = this.places.map(isKept)
    this.volumes = this.volumes.filter((_, index) => kept[index])
    this.places = this.places.filter((_, index) => kept[index])
  }
}

/** Weighs clues: the higher the sum, the likelier is an answer. */
export class LinearModel {
  constructor(
    readonly weights: Int8Array | Float32Array,
    private readonly unit = 1,
  ) {}

  /** The same clues speak differently for each of some fixed answers. */
  scoreOf({ places, volumes }: Clues, answer = 0): number {
    let score = 0
    for (let index = 0; index < places.length; index += 1)
      score +=
        (this.weights[placeFor(places[index] as number, answer)] as number) * (volumes[index] as number)
    return score * this.unit
  }
}

export const placeFor = (place: number, answer: number) => (place + answer * 300_007) % tableSize

/** How likely each answer is. */
export function chancesOf(scores: number[]): number[] {
  const best = Math.max(...scores)
  const parts = scores.map((score) => Math.exp(score - best))
  const all = parts.reduce((sum, part) => sum + part, 0)
  return parts.map((part) => part / all)
}
