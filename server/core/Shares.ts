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
  private readonly sums = new Map<string, number>()
  private all = 0

  constructor(private readonly limits: Limits) {}

  begin(owner: string, giveUp: Share['giveUp'] = null): Share {
    const share: Held = {
      owner,
      giveUp,
      size: 0,
      grow: (by) => {
        if (!this.held.has(share)) return
        share.size += by
        this.count(owner, by)
        if (this.all > this.limits.all || this.sumOf(share) > this.limits.each) this.makeRoom()
      },
      end: () => {
        if (this.held.delete(share)) this.count(owner, -share.size)
      },
    }
    this.held.add(share)
    return share
  }

  private count(owner: string, by: number): void {
    const sum = (this.sums.get(owner) ?? 0) + by
    this.all += by
    if (sum === 0) this.sums.delete(owner)
    else this.sums.set(owner, sum)
  }

  private sumOf({ owner }: Held): number {
    return this.sums.get(owner) ?? 0
  }

  private makeRoom(): void {
    const { each, all } = this.limits
    const fair = this.all <= all ? each : Math.min(each, all / this.sums.size)
    // Among those who hold about as much the first one goes: it has had the most time to end.
    const isMore = (one: number, other: number) => one > other + fair / 10
    let largest: Held | undefined
    for (const share of this.held) {
      const sum = this.sumOf(share)
      if (!share.giveUp || sum <= fair) continue
      const most = largest ? this.sumOf(largest) : 0
      if (isMore(sum, most) || (!isMore(most, sum) && isMore(share.size, largest?.size ?? 0))) largest = share
    }
    largest?.end()
    largest?.giveUp?.()
  }
}
