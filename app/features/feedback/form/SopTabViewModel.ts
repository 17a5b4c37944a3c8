import { formatDate, minutePattern } from '../../../../shared/dates'
import type { FeedbackResourceModel } from '../../../../shared/records/feedback'
import { generateCompactUuid } from '../../../../shared/records/message'
import { trackCmgoEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { ObservableList } from '../../../core/ObservableList'
import { appRouter } from '../../../core/router'
import { packageText } from '../../../core/texts/packageTexts'
import { logService } from '../../../host/LogService'
import { whileLoading, whileWaiting } from '../../../ui/loading'
import { loadFeedbackDraft, removeFeedbackDraft, saveFeedbackDraft } from '../feedbackDraft'
import { type FeedbackDraftFile, sopConfig } from '../SopHostConfig'
import { sopUserId } from '../SopStore'
import { loadFeedbackCategories, submitFeedback, uploadFeedbackFile } from '../sopRequests'
import { pickCategory } from './FeedbackCategorySheet'
import { pickOccurrenceTime } from './SopDateTimePicker'
import type { SopTabOption } from './SopTabOption'

export const mostFiles = 9

/** One report while it is written. */
export class SopTabViewModel extends BaseViewModel {
  readonly desc = new Observable('')
  readonly files = new ObservableList<FeedbackDraftFile>()
  readonly category = new Observable<string | null>(null)
  readonly time = new Observable<Date | null>(null)
  /** What is missing is marked. */
  readonly submitAttempted = new Observable(false)
  /** The files of the draft are on their way back. */
  private restoring: Promise<void> | null = null
  /** What has arrived already isn't sent again when the report has to be. */
  private readonly uploaded = new Map<FeedbackDraftFile, FeedbackResourceModel>()
  /** Of a report with this text: sent again it is there once, and another text makes another report. */
  private requestId = generateCompactUuid()
  private readonly sources = new Map<FeedbackDraftFile, string>()
  /** The draft is written by one at a time: its files take a moment. */
  private writing: Promise<unknown> = Promise.resolve()
  private isWritingDue = false

  constructor(readonly option: SopTabOption) {
    super()
  }

  override initViewModel(): void {
    this.watchObservables([this.desc, this.files, this.category, this.time, this.submitAttempted])
    this.keep(
      this.desc.subscribe(() => {
        this.requestId = generateCompactUuid()
      }),
      this.subscribe(() => this.keepLater()),
    )
    trackCmgoEvent('BugFeedbackHome.IM')
    void loadFeedbackCategories()
    const draft = loadFeedbackDraft(this.option.kind)
    if (!draft) return
    this.category.value = draft.category
    this.time.value = draft.date
    this.desc.value = draft.desc
    // Its last try may have arrived.
    this.requestId = draft.requestId || this.requestId
    this.restoring = draft.files.then((files) => {
      this.files.insertAllAt(0, files)
      this.restoring = null
    })
  }

  get isIncomplete(): boolean {
    const { showTime, showCategory } = this.option
    const isMissing = (showTime && !this.time.hasValue) || (showCategory && !this.category.hasValue)
    return isMissing || this.desc.value === ''
  }

  /** Blanks alone count too: the form would be sent with them. */
  get isFilled(): boolean {
    const { category, desc, files, restoring, time } = this
    return category.hasValue || time.hasValue || files.length > 0 || restoring !== null || desc.value !== ''
  }

  /** What an image can show of a file. */
  sourceOf(file: FeedbackDraftFile): string {
    const known = this.sources.get(file)
    if (known) return known
    const source = URL.createObjectURL(file.thumbnail ?? file.file)
    this.sources.set(file, source)
    this.keep(() => URL.revokeObjectURL(source))
    return source
  }

  async chooseTime(): Promise<void> {
    this.trackFilling('time')
    const time = await pickOccurrenceTime()
    if (time) this.time.value = time
  }

  async chooseCategory(): Promise<void> {
    this.trackFilling('type')
    const category = await pickCategory()
    if (category) this.category.value = category
  }

  async addFiles(): Promise<void> {
    this.trackFilling('image')
    await this.restoring
    const picked = await sopConfig().pickMedia?.(mostFiles - this.files.length)
    if (picked && !this.disposed) this.files.addAllItems(picked)
  }

  private trackFilling(type: 'time' | 'type' | 'image'): void {
    trackCmgoEvent('BugFeedback.ContentFill.CK', { type })
  }

  /** Files that don't arrive are left out. When the report itself doesn't, everything stays for another try. */
  async submitFeedbackForm(): Promise<void> {
    if (this.isIncomplete) {
      this.submitAttempted.value = true
      return
    }
    const submission = await whileWaiting(() => this.submission())
    // The person doesn't wait for the files.
    if (!submission) return
    const isSent = await whileLoading(() => submitFeedback(submission, this.requestId))
    void logService()
      .uploadLogs({ uid: sopUserId() })
      .catch(() => {})
    if (!isSent || this.disposed) return
    trackCmgoEvent('BugFeedback.SUC')
    this.reset()
    void appRouter().push('/sop_home/sop_comlete', this.option.kind)
  }

  private async submission() {
    await this.restoring
    const { category, desc, files, option, time } = this
    const resources: FeedbackResourceModel[] = []
    for (const file of files) {
      const resource = this.uploaded.get(file) ?? (await uploadFeedbackFile(file))
      if (!resource) continue
      this.uploaded.set(file, resource)
      resources.push(resource)
    }
    const around = packageText('mx_sop', 'sopAround')
    return {
      desc: desc.value,
      feedback_type: option.kind.name,
      ...(resources.length > 0 && { resources }),
      ...(time.hasValue && { date: `${formatDate(time.value, minutePattern)} ${around}` }),
      ...(category.valueOrNull && { category: category.value }),
    }
  }

  private reset(): void {
    this.desc.value = ''
    this.files.clearList()
    this.category.value = null
    this.time.value = null
    this.submitAttempted.value = false
    this.uploaded.clear()
  }

  /** The phone may end the app at any moment. Until the person has decided, what was written is a draft. */
  private keepLater(): void {
    if (!this.isWritingDue) void this.keepAsDraft()
    this.isWritingDue = true
  }

  keepAsDraft(): Promise<boolean> {
    const written = this.writing.then(() => this.writeDraft())
    this.writing = written
    return written
  }

  /** False when the phone has no room for it. A form without anything takes its earlier draft along. */
  private async writeDraft(): Promise<boolean> {
    const { kind } = this.option
    await this.restoring
    this.isWritingDue = false
    const { category, desc, files, requestId, time } = this
    if (this.isFilled) {
      const draft = { category: category.valueOrNull, date: time.valueOrNull, desc: desc.value, requestId }
      return saveFeedbackDraft(kind, { ...draft, files: files.items })
    }
    removeFeedbackDraft(kind.name)
    return true
  }

  dropDraft(): void {
    const remove = () => removeFeedbackDraft(this.option.kind.name)
    remove()
    void this.writing.then(remove)
  }
}
