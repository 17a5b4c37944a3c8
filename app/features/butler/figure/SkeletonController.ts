import type { Figure } from './Figure'
import type { Movement } from './Pose'

/** An animation that plays, or waits for the one before it. */
interface Track {
  name: string
  movement: Movement
  isLoop: boolean
  /** Seconds from the start of the one before; 0 is at that one's end. */
  delay: number
  second: number
  rounds: number
}

/** Plays the animations of a figure one after the other, while its view lets the time go on. */
export class SkeletonController {
  playing: Track | null = null
  private waiting: Track[] = []

  /** @param onComplete told at the end of an animation, and of each round of a loop */
  constructor(
    readonly figure: Figure,
    private readonly onComplete: (name: string) => void,
  ) {}

  clearTracks(): void {
    this.playing = null
    this.waiting = []
  }

  /** In place of whatever plays and waits. */
  setAnimation(name: string, isLoop: boolean): void {
    this.playing = this.trackOf(name, isLoop)
    this.waiting = []
  }

  addAnimation(name: string, isLoop: boolean, delay: number): void {
    this.waiting.push(this.trackOf(name, isLoop, delay))
  }

  advance(seconds: number): void {
    const { playing } = this
    if (!playing) return
    playing.second += seconds
    const mayEnd = playing.isLoop || playing.rounds === 0
    const isRoundOver = mayEnd && playing.second >= (playing.rounds + 1) * playing.movement.seconds
    if (isRoundOver) playing.rounds += 1
    const [next] = this.waiting
    if (next && (next.delay > 0 ? playing.second >= next.delay : playing.rounds > 0)) {
      this.playing = next
      this.waiting.shift()
    }
    if (isRoundOver) this.onComplete(playing.name)
  }

  private trackOf(name: string, isLoop: boolean, delay = 0): Track {
    const movement = this.figure.movements[name]
    if (!movement) throw new Error(`The figure doesn't know "${name}"`)
    return { name, movement, isLoop, delay, second: 0, rounds: 0 }
  }
}
