import { formatDate, parseLocalDateTime } from '../../../../shared/dates'
import { formatPlaceholders } from '../../../../shared/placeholders'
import type { BillFlowModel } from '../../../../shared/records/bill'
import { JournalNoteModel, JournalNotePairModel } from '../../../../shared/records/journal'
import { generateCompactUuid, TMMessageBodyType } from '../../../../shared/records/message'
import { appEventBus } from '../../../core/AppEventBus'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import type { Unsaved } from '../../../core/Unsaved'
import { apiGet, apiPost, apiPut } from '../../../net/apiRequest'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import { confirmLeaving } from '../../../ui/dialogs/confirmLeaving'
import type { NetLoadState } from '../../../ui/LoadStatePageScaffold'
import { whileLoading } from '../../../ui/loading'
import { showRemarkDialog } from '../../../ui/sheets/NoteBubble'
import { showToast } from '../../../ui/toast'
import { openBillDetail } from '../../bill/detail/openBillDetail'
import { BookFollower } from '../../book/BookFollower'
import { RefreshJournalsEvent } from '../events'
import { claimJournalDraft, journalDraft } from '../journalStore'
import { showJournalStatusSheet } from './JournalStatusSheet'
import { statusImageForGender } from './JournalStatusSheetVM'
import { type JournalCheckInArguments, JournalOwner } from './journalCheckInArguments'
import { linkedIds, toggleAllBills, toggleBill, withEditedBill, withoutBill } from './linkedBills'

const longestNote = 1000
const longestKeyword = 6

/** One person's wallet status of a day: the own one can be written, the partner's is there to be read. */
export class JournalCheckInVM extends BaseViewModel {
  readonly note = new Observable<JournalNoteModel>({})
  readonly isOwn: boolean
  /** What was left half-written goes on here, also when the page was opened for another day. */
  private draft: JournalNoteModel | null = null
  /** Where what is written outlives the page. */
  private unsaved: Unsaved<JournalNoteModel> | null = null
  private readonly entry: BookFollower<JournalNotePairModel>
  readonly loadState: Observable<NetLoadState>
  /** The entry as it was when the writing began. */
  private loaded: JournalNoteModel | null = null
  private day: string
  private keyword: string
  private image: string
  private statusId: number
  /** Names the new entry until it is saved: a call that is repeated makes no second one. */
  private readonly requestId = generateCompactUuid()
  private isSaving = false
  /** Something was written or picked on this page. */
  private isBegun = false

  constructor(readonly given: JournalCheckInArguments) {
    super()
    this.isOwn = given.type === JournalOwner.self
    this.day = given.date
    this.keyword = given.title
    this.image = given.image
    this.statusId = given.id
    this.entry = new BookFollower<JournalNotePairModel>({
      // What somebody writes is never replaced.
      question: () => (this.isBegun ? null : this.day),
      ask: (options) => this.fetchDay(options),
      show: (pair) => this.takeEntry(pair),
      forget: this.isOwn ? null : () => this.leaveFormerPartner(),
      concerns: ({ type }) => type === TMMessageBodyType.journalChange,
    })
    this.loadState = this.entry.loadState
  }

  override initViewModel(): void {
    this.watchObservables([this.note, this.loadState])
    void this.begin()
  }

  retry(): Promise<boolean> {
    return this.entry.load({ isAsked: true })
  }

  /** What the page was opened with shows until the entry is known. */
  get status(): { image: string; title: string } {
    const { image, title } = this.note.value
    return { image: image || this.image, title: title || this.keyword }
  }

  /** "3月7日" */
  get title(): string {
    const day = parseLocalDateTime(this.note.value.date || this.day)
    return day ? formatDate(day, 'M月d日') : ''
  }

  async changeJournalStatus(): Promise<void> {
    const option = await showJournalStatusSheet({
      day: parseLocalDateTime(this.day) ?? new Date(),
      owner: JournalOwner.self,
    })
    if (!option) return
    this.statusId = option.id
    this.image = statusImageForGender(option)
    if (this.note.value.image !== this.image) this.change({ image: this.image, title: option.title })
  }

  editJournalKeyword(): void {
    showRemarkDialog({
      hint: '输入状态关键词（不超过6个字）',
      longest: longestKeyword,
      // Whoever only puts the field away keeps the keyword.
      onConfirm: (title) => title.trim() && this.change({ title }),
    })
  }

  updateJournalNote(content: string): void {
    this.change({ content })
    if (content.length >= longestNote) showToast('不超过1000字哦~')
  }

  async saveJournal(): Promise<void> {
    this.trackEditClick('完成打卡')
    const { note } = this
    if (note.value.title === '') return showToast('关键词不能为空')
    if (!this.mustBeSent) {
      showToast('保存成功')
      return this.closeUnsaved()
    }
    if (this.isSaving) return
    this.isSaving = true
    this.change({
      default_title: note.value.default_title || note.value.title || '',
      flow_ids: linkedIds(note.value),
    })
    const reply = await whileLoading(() => this.send(note.value))
    this.isSaving = false
    // It went with another pairing: the next tap makes a new one.
    if (reply.code === 404) this.change({ id: 0 })
    if (!reply.isSuccess) return
    appEventBus().fireEvent(new RefreshJournalsEvent())
    this.unsaved?.forget()
    showToast(this.isNewJournalEntry ? '打卡状态成功' : '保存成功')
    this.trackJournalSaved()
    appRouter().popPageOf(this)
  }

  /** Every way back leads here. */
  override onSystemBack(): boolean {
    void this.leaveJournalCheckIn()
    return true
  }

  async leaveJournalCheckIn(): Promise<void> {
    this.trackEditClick('返回')
    const { id, content } = this.note.value
    if (!this.isOwn) return appRouter().popPageOf(this)
    if (!content || !this.hasChanged) return this.closeUnsaved()
    await (id === 0 ? this.askSaveJournalDraft() : this.askLeaveJournalEdit())
  }

  toggleJournalBill(bill: BillFlowModel): void {
    this.change(toggleBill(this.note.value, bill.id))
  }

  toggleAllJournalBills(): void {
    this.change(toggleAllBills(this.note.value))
  }

  openJournalBillDetail(bill: BillFlowModel): Promise<void> {
    return openBillDetail({
      date: bill.datetime,
      item: bill,
      source: '状态打卡页',
      editSuccessCallback: (edited) => this.followBills((note) => withEditedBill(note, bill, edited)),
      deleteSuccessCallback: () => this.followBills((note) => withoutBill(note, bill.id)),
    })
  }

  /** The new bill belongs to the day of the page. */
  async openBillEntryForJournal(): Promise<void> {
    const flowTime = `${this.day} ${formatDate(new Date(), 'HH:mm')}`
    await appRouter().push('/bill', { time: this.day, flowTime, needPop: true })
    const entry = (await this.fetchDay({ isAsked: true })).dataOnSuccess?.self
    if (entry) this.followBills((note) => ({ ...note, flows: entry.flows, flow_ids: entry.flow_ids ?? [] }))
  }

  private async begin(): Promise<void> {
    if (this.isOwn) await this.takeUpDraft()
    if (this.disposed) return
    this.trackShow()
    this.keep(this.entry.follow())
  }

  private async takeUpDraft(): Promise<void> {
    const claimed = await claimJournalDraft()
    if (!claimed || this.disposed) return claimed?.letGo()
    this.keep(claimed.letGo)
    this.unsaved = journalDraft(claimed.place)
    this.draft = this.unsaved.value
    if (!this.draft) return
    const { date, title, image } = this.draft
    this.day = date || this.day
    this.keyword ||= title ?? ''
    this.image = image || this.image
    this.safeNotifyListeners()
  }

  private fetchDay(options: { isAsked: boolean }) {
    return apiGet(formatPlaceholders('/api/journal/%1', [this.day]), JournalNotePairModel, undefined, options)
  }

  private takeEntry({ self, ta }: JournalNotePairModel): void {
    if (!this.isOwn) {
      this.note.value = ta
      return
    }
    const entry: JournalNoteModel = { ...self, status_id: self.status_id || this.statusId }
    if (this.draft) this.continueDraft(entry, this.draft)
    entry.title ||= this.keyword
    entry.image ||= this.image
    this.loaded = JournalNoteModel.copy(entry)
    // Whoever has just picked a status means it, also where this phone didn't know yet that the day has one.
    const picked = { title: this.keyword, image: this.image, status_id: this.statusId }
    this.note.value = this.statusId > 0 && !this.draft ? { ...entry, ...picked } : entry
  }

  private leaveFormerPartner(): void {
    appRouter().popPageOf(this)
    // It is still there when another page lies above it.
    this.keyword = ''
    this.image = ''
    this.note.value = {}
  }

  private continueDraft(entry: JournalNoteModel, draft: JournalNoteModel): void {
    const { date, title, image, content, status_id, default_title, flow_ids } = draft
    if (date) entry.date = date
    if (title) entry.title = title
    if (image) entry.image = image
    if (content) entry.content = content
    if (!entry.default_title && this.statusId === 0) {
      entry.status_id = status_id ?? 0
      entry.default_title = default_title ?? ''
    }
    if (flow_ids && entry.flows?.length) entry.flow_ids = linkedIds({ flows: entry.flows, flow_ids })
  }

  private get hasChanged(): boolean {
    return !this.loaded || !JournalNoteModel.areEqual(this.loaded, this.note.value)
  }

  /** What the server doesn't have yet, changed or not. */
  private get mustBeSent(): boolean {
    return !this.note.value.id || this.draft !== null || this.hasChanged
  }

  /** In the words of the app: whoever has just picked a status checks in, anybody else only saves. */
  private get isNewJournalEntry(): boolean {
    return this.statusId > 0 && !this.note.value.id
  }

  private send({ id, content, flow_ids, status_id, image, title, date }: JournalNoteModel) {
    const body = { content, flow_ids, status_id, image: image || this.image, title }
    // A draft goes on as a new entry: the server knows whether its day has one by now.
    const isContinued = this.draft !== null && this.statusId === 0
    if (id && !isContinued) return apiPut(formatPlaceholders('/api/journal/%1', [id]), body)
    return apiPost('/api/journal', { ...body, date: date || this.day }, null, { requestId: this.requestId })
  }

  private async askSaveJournalDraft(): Promise<void> {
    const saves = await showCustomMessageDialog({
      title: '是否保存草稿',
      content: '保存草稿后，可再次继续编辑此次打卡内容',
      buttons: 'both',
    })
    // Put away without an answer.
    if (saves === undefined) return
    if (!saves) return this.closeUnsaved()
    if (!this.keepAsDraft()) return showToast('手机存储空间不足，草稿没有保存')
    showToast('草稿保存成功')
    this.trackEditClick('保存草稿')
    appRouter().popPageOf(this)
  }

  private async askLeaveJournalEdit(): Promise<void> {
    if (await confirmLeaving()) this.closeUnsaved()
  }

  private keepAsDraft(): boolean {
    const note = this.note.value
    const draft = {
      ...note,
      title: note.title === '' ? this.keyword : note.title,
      default_title: note.default_title || this.keyword,
      image: note.image || this.image,
      status_id: note.status_id || this.statusId,
    }
    return this.unsaved?.keep(draft) ?? false
  }

  /** What was left half-written before stays so. */
  private closeUnsaved(): void {
    if (this.draft) this.unsaved?.keep(this.draft)
    else this.unsaved?.forget()
    appRouter().popPageOf(this)
  }

  /** They are saved already: what happens to them is no change of the entry. */
  private followBills(follow: (note: JournalNoteModel) => JournalNoteModel): void {
    this.note.value = follow(this.note.value)
    if (this.loaded) this.loaded = follow(this.loaded)
  }

  private change(values: JournalNoteModel): void {
    this.isBegun = true
    this.note.value = { ...this.note.value, ...values }
    // The phone may end the app at any moment. Until the person has decided, what was written is a draft.
    if (this.note.value.content) this.keepAsDraft()
  }

  private trackShow(): void {
    const isPicked = this.statusId !== 0
    if (this.given.type === JournalOwner.ta) trackEvent('status_details_show')
    if (!this.isOwn) return
    const type = this.draft ? (isPicked ? '' : '草稿') : isPicked ? '新建' : '编辑'
    trackEvent('status_edit_show', { type })
  }

  private trackEditClick(action: string): void {
    trackEvent('status_edit_ck', { action })
  }

  private trackJournalSaved(): void {
    const { title, default_title, content, flow_ids } = this.note.value
    const isNew = this.isNewJournalEntry
    trackEvent('status_suc', {
      status: title,
      icon: isNew ? default_title : title,
      is_text: Boolean(content),
      relate_bill: flow_ids?.length ?? 0,
      type: isNew ? '新建' : '编辑',
    })
  }
}
