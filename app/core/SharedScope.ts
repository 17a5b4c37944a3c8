import { getLogger } from './log'

interface Instance<Shared> {
  shared: Shared
  pages: number
}

/**
 * What the pages of a group work on together, such as a file that is being imported: made for the first of them that
 * opens, gone with the last that closes. A view model gets it by `this.share(scope)`, or begins another one, which the
 * pages above it share.
 */
export class SharedScope<Shared> {
  /** The newest is the last. */
  private instances: Instance<Shared>[] = []

  constructor(
    readonly name: string,
    private readonly make: () => Shared,
    private readonly end: (shared: Shared) => void = () => {},
  ) {}

  enter(begins = false): Shared {
    const latest = begins ? undefined : this.instances.at(-1)
    const instance = latest ?? this.create()
    instance.pages += 1
    return instance.shared
  }

  leave(left: Shared): void {
    const instance = this.instances.find(({ shared }) => shared === left)
    if (!instance) return
    instance.pages -= 1
    if (instance.pages > 0) return
    this.end(left)
    this.instances = this.instances.filter((one) => one !== instance)
    getLogger('AppLog').info(`[Scope]销毁数据${this.name}`)
  }

  private create(): Instance<Shared> {
    const instance = { shared: this.make(), pages: 0 }
    this.instances.push(instance)
    getLogger('AppLog').info(`[Scope]创建实例${this.name}`)
    return instance
  }
}
