import { SubmitType } from '../../../../shared/records/feedback'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { getLogger } from '../../../core/log'
import { Observable } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { whileLoading } from '../../../ui/loading'
import { showToast } from '../../../ui/toast'
import { checkFeedbackReplyRemind } from '../replyRemind'
import { sopConfig } from '../SopHostConfig'
import { sopStore } from '../SopStore'
import { askAboutDraft } from './FeedbackDraftDialog'
import { bugOption, feedbackOption } from './SopTabOption'
import { SopTabViewModel } from './SopTabViewModel'

/** Two reports side by side: a fault and an idea. What was begun is kept as a draft when the person wants that. */
export class BugFeedbackViewModel extends BaseViewModel {
  readonly kind = new Observable<SubmitType>(SubmitType.bug)
  /** Each begins when it is first shown. */
  private readonly forms = new Map<SubmitType, SopTabViewModel>()

  override initViewModel(): void {
    this.watchObservables([this.kind])
    this.show(SubmitType.bug)
    void checkFeedbackReplyRemind()
    const { hasNewReply } = sopStore()
    const tell = () => getLogger('mx_sop').fine(`xxx=>tab hasNewBug:${hasNewReply.value}`)
    tell()
    this.keep(hasNewReply.subscribe(tell))
  }

  show(kind: SubmitType): void {
    this.begin(kind)
    this.kind.value = kind
  }

  begin(kind: SubmitType): void {
    if (this.forms.has(kind)) return
    const form = new SopTabViewModel(kind === SubmitType.bug ? bugOption : feedbackOption)
    this.forms.set(kind, form)
    form.initViewModel()
    this.keep(() => form.disposeViewModel())
  }

  formOf(kind: SubmitType): SopTabViewModel | undefined {
    return this.forms.get(kind)
  }

  override onSystemBack(): boolean {
    void this.leave()
    return true
  }

  /** True when nothing holds the person back. */
  async leave(): Promise<boolean> {
    const forms = [...this.forms.values()]
    const isKept = forms.some((form) => form.isFilled) ? await askAboutDraft() : false
    if (isKept === undefined) return false
    if (!isKept) for (const form of forms) form.dropDraft()
    else if (!(await whileLoading(() => keepAll(forms)))) {
      showToast('手机空间不足，草稿没有保存')
      return false
    }
    await this.close()
    return true
  }

  private async close(): Promise<void> {
    if (appRouter().getSnapshot().length > 1) appRouter().popPageOf(this)
    else await appRouter().go(sopConfig().homeRoute)
  }
}

async function keepAll(forms: SopTabViewModel[]): Promise<boolean> {
  for (const form of forms) if (!(await form.keepAsDraft())) return false
  return true
}
