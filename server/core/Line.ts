/** One thing of each sender after the other, however many somebody sends. */
export class Line {
  private readonly senders = new Map<string, (() => void)[]>()
  length = 0

  constructor(private readonly most = 1000) {}

  /** False when too many of this sender wait already. */
  add(name: string, begin: () => void): boolean {
    const waiting = this.senders.get(name) ?? []
    if (waiting.length >= this.most) return false
    waiting.push(begin)
    this.senders.set(name, waiting)
    this.length += 1
    return true
  }

  take(): (() => void) | undefined {
    const [[name, waiting] = ['', []]] = this.senders
    const begin = waiting.shift()
    if (!begin) return undefined
    this.length -= 1
    this.senders.delete(name)
    if (waiting.length > 0) this.senders.set(name, waiting)
    return begin
  }
}
