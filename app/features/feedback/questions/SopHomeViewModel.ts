import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { pushRoute } from '../../home/navigation'
import { type FaqGroup, loadFaqGroups } from '../sopRequests'

/** The frequent questions, in groups. */
export class SopHomeViewModel extends BaseViewModel {
  readonly groups = new Observable<FaqGroup[]>([])
  readonly hasFailed = new Observable(false)
  readonly chosen = new Observable<FaqGroup | null>(null)

  override initViewModel(): void {
    this.watchObservables([this.groups, this.hasFailed, this.chosen])
    void this.load()
  }

  async load(): Promise<void> {
    const groups = await loadFaqGroups()
    this.groups.value = groups ?? []
    this.chosen.value = groups?.[0] ?? null
    this.hasFailed.value = groups === null
  }

  openQuestion({ title, link }: FaqGroup['questions'][number]): void {
    if (/^https?:\/\//.test(link)) void appRouter().push('/sop_home/web', { url: link, title })
    else if (link) void pushRoute(link)
  }
}
