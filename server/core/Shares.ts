/** What somebody holds until its end. */
export interface Share {
  grow(by: number): void
  end(): void
  /** Where room is needed; nothing while that isn't possible. */
  giveUp: (() => void) | null
}

interface Held extends Share {
  owner: string
  size: number
}

interface Limits {
  /** What one owner may hold, and all together. */
  each: number
  all: number
}

/**
 * Of something scarce. Where it runs out whoever holds most gives up the largest share, and not who comes next: nobody
 * gives up anything who holds less than an equal part.
 */
export class Shares {
  private readonly held = new Set<Held>()

  constructor(private readonly limits: Limits) {}

  begin(owner: string, giveUp: Share['giveUp'] = null): Share {
    const share: Held = {
      owner,
      giveUp,
      size: 0,
      grow: (by) => {
        share.size += by
        this.makeRoom()
      },
      end: () => this.held.delete(share),
    }
    this.held.add(share)
    return share
  }

  private makeRoom(): void {
    const sums = new Map<string, number>()
    for (const { owner, size } of this.held) sums.set(owner, (sums.get(owner) ?? 0) + size)
    const all = [...sums.values()].reduce((all, one) => all + one, 0)
    const fair =
      all <= this.limits.all ? this.limits.each : Math.min(this.limits.each, this.limits.all / sums.size)
    const sumOf = ({ owner }: Held) => sums.get(owner) ?? 0
    const [largest] = [...this.held]
      .filter((share) => share.giveUp && sumOf(share) > fair)
      .sort((one, other) => sumOf(other) - sumOf(one) || other.size - one.size)
    largest?.end()
    largest?.giveUp?.()
  }
}
