import type { DocLinkModel, FaqGroupListModel } from '../../../../shared/records/feedback'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { packageText } from '../../../core/texts/packageTexts'
import { BookFollower } from '../../book/BookFollower'
import { pushRoute } from '../../home/navigation'
import { loadFaqGroups } from '../sopRequests'

export interface FaqGroup {
  name: string
  questions: readonly DocLinkModel[]
}

/** The frequent questions, in groups. */
export class SopHomeViewModel extends BaseViewModel {
  readonly groups = new Observable<FaqGroup[]>([])
  readonly chosen = new Observable<FaqGroup | null>(null)
  private readonly questions = new BookFollower<FaqGroupListModel>({
    ask: loadFaqGroups,
    show: (groups) => this.show(groups),
    forget: null,
    followsBills: false,
  })
  readonly loadState = this.questions.loadState

  override initViewModel(): void {
    this.watchObservables([this.groups, this.chosen, this.loadState])
    this.keep(this.questions.follow())
  }

  load(): Promise<boolean> {
    return this.questions.load({ isAsked: true })
  }

  openQuestion({ title, link }: DocLinkModel): void {
    if (/^https?:\/\//.test(link)) void appRouter().push('/sop_home/web', { url: link, title })
    else if (link) void pushRoute(link)
  }

  /** Whoever reads in a group stays there. */
  private show({ list }: FaqGroupListModel): void {
    const nameless = packageText('mx_sop', 'sopHotQuestion')
    const groups = list.map(({ name, questions }) => ({ name: name ?? nameless, questions }))
    const last = this.chosen.valueOrNull?.name
    this.groups.value = groups
    this.chosen.value = groups.find(({ name }) => name === last) ?? groups[0] ?? null
  }
}
