import { generateCompactUuid } from '../../../../shared/records/message'
import { type PlanCoverModel, WishSummaryModel } from '../../../../shared/records/plan'
import { appEventBus } from '../../../core/AppEventBus'
import { centsOfYuan } from '../../../core/amounts'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { FilledForm } from '../../../core/FilledForm'
import { Observable } from '../../../core/Observable'
import { ObservableList } from '../../../core/ObservableList'
import { appRouter } from '../../../core/router'
import { commonStore } from '../../../core/stores'
import { apiPost } from '../../../net/apiRequest'
import { CalculatorBtnType } from '../../../ui/keypad/CalculatorBtnType'
import { showCalculatorDialog } from '../../../ui/keypad/CalculatorPanel'
import { whileLoading } from '../../../ui/loading'
import { dismissOverlay } from '../../../ui/overlay'
import { pickPlanDate } from '../../../ui/pickers/FutureDatePicker'
import { keyboardInputTag, showKeyboardInputSheet } from '../../../ui/sheets/KeyboardInputSheet'
import { showToast } from '../../../ui/toast'
import { unsavedText } from '../../account/unsaved'
import { defaultPlanCover } from '../../plan/defaultPlanCover'
import { loadPlanCovers } from '../../plan/loadPlanCovers'
import { pickCoverOrPhoto } from '../../plan/pickCoverOrPhoto'
import { WishCreatedEvent } from '../events'
import { trackWishBubble } from '../trackWishBubble'

const longestRemark = 25
const unsavedRemark = unsavedText('wish remark')

/** A new wish. The page closes with it once the server has it. */
export class WishEditorViewModel extends BaseViewModel {
  readonly name = new Observable('')
  readonly remark = new Observable('')
  /** "2027.03.05", or empty. */
  readonly targetDate = new Observable('')
  /** yuan */
  readonly amount = new Observable(0)
  readonly covers = new ObservableList<PlanCoverModel>()
  /** Empty as long as the first stock cover will do. */
  readonly cover = new Observable('')
  private readonly form = new FilledForm([this.name, this.remark, this.targetDate, this.amount])
  /** Of this wish, however often it has to be sent. */
  private readonly requestId = generateCompactUuid()
  private isSaving = false

  override initViewModel(): void {
    const { name, remark, targetDate, amount, covers, cover } = this
    this.watchObservables([name, remark, targetDate, amount, covers, cover])
    this.keep(() => unsavedRemark.forget())
    void this.loadWishEditorCovers()
  }

  get canSave(): boolean {
    return this.name.value.trim() !== '' && this.amount.value > 0
  }

  get wishCoverUrl(): string {
    return this.cover.value || defaultPlanCover()
  }

  get wishAmountText(): string {
    return `${commonStore().currencySymbol}${this.amount.value}`
  }

  override get isHalfFilled(): boolean {
    return this.form.isChanged
  }

  async openWishCoverPicker(): Promise<void> {
    const cover = await pickCoverOrPhoto(this.covers, this.cover.value)
    if (cover) this.cover.value = cover
  }

  async enterAmount(): Promise<void> {
    await showCalculatorDialog({
      onConfirm: (key, yuan) => {
        if (key === CalculatorBtnType.save) this.amount.value = yuan
      },
    })
  }

  async pickTargetDate(): Promise<void> {
    const day = await pickPlanDate(this.targetDate.value)
    if (day) this.targetDate.value = day.replaceAll('-', '.')
  }

  /** An empty one takes it away. */
  enterRemark(): void {
    void showKeyboardInputSheet({
      hintText: `输入备注信息（${longestRemark}个字）`,
      maxLength: longestRemark,
      takesNothing: true,
      unsaved: unsavedRemark,
      onSubmit: (text) => {
        this.remark.value = text
        unsavedRemark.forget()
        dismissOverlay(keyboardInputTag)
      },
    })
  }

  async saveWish(): Promise<WishSummaryModel | null> {
    if (!this.canSave) {
      showToast(this.amount.value > 0 ? '心愿名称不能为空' : '花费金额不能为空', { replace: true })
      return null
    }
    if (this.isSaving) return null
    this.isSaving = true
    const wish = {
      title: this.name.value.trim(),
      target: centsOfYuan(this.amount.value),
      end_time: this.targetDate.value.replaceAll('.', '-'),
    }
    const body = { ...wish, cover: this.cover.value, remark: this.remark.value }
    const { requestId } = this
    const reply = await whileLoading(() => apiPost('/api/wish', body, WishSummaryModel, { requestId }))
    this.isSaving = false
    if (!reply.dataOnSuccess) return null
    trackWishBubble('气泡创建成功', wish)
    appEventBus().fireEvent(new WishCreatedEvent())
    return reply.dataOnSuccess
  }

  async saveAndClose(): Promise<void> {
    const made = await this.saveWish()
    if (made) appRouter().popPageOf(this, made)
  }

  private async loadWishEditorCovers(): Promise<void> {
    await loadPlanCovers(this.covers)
    if (this.cover.value === '') this.cover.value = this.covers.items[0]?.url ?? ''
  }
}
