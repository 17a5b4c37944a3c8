import { BaseViewModel } from '../../core/BaseViewModel'
import { PageVisibilityHooks } from '../../core/PageVisibilityHooks'
import { appRouteObserver } from '../../core/router'
import { sampleGroups } from './sampleGroups'

export class SamplesVM extends BaseViewModel {
  constructor(private readonly key: string | null) {
    super()
  }

  override initViewModel(): void {
    this.keep(appRouteObserver.subscribeRouteAware(this, new PageVisibilityHooks(this)))
  }

  /** None: the page lists the groups. */
  get group() {
    return this.key === null ? undefined : sampleGroups[this.key]
  }
}
