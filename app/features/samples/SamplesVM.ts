import { BaseViewModel } from '../../core/BaseViewModel'
import { sampleGroups } from './sampleGroups'

export class SamplesVM extends BaseViewModel {
  constructor(private readonly key: string | null) {
    super()
  }

  /** None: the page lists the groups. */
  get group() {
    return this.key === null ? undefined : sampleGroups[this.key]
  }
}
