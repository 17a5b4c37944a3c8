import { getLogger } from './log'

/**
 * What the pages of a group work on together, such as a file that is being imported: made for the first of them that
 * opens, gone with the last that closes. A view model gets it by `this.share(scope)`.
 */
export class SharedScope<Shared> {
  private current: { shared: Shared; pages: number } | null = null

  constructor(
    readonly name: string,
    private readonly make: () => Shared,
    private readonly end: (shared: Shared) => void = () => {},
  ) {}

  enter(): Shared {
    this.current ??= this.create()
    this.current.pages += 1
    return this.current.shared
  }

  leave(): void {
    if (!this.current) return
    this.current.pages -= 1
    if (this.current.pages > 0) return
    this.end(this.current.shared)
    this.current = null
    getLogger('AppLog').info(`[Scope]销毁数据${this.name}`)
  }

  private create() {
    const shared = this.make()
    getLogger('AppLog').info(`[Scope]创建实例${this.name}`)
    return { shared, pages: 0 }
  }
}
