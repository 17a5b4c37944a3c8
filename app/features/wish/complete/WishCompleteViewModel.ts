import { generateCompactUuid } from '../../../../shared/records/message'
import type { PlanCoverModel } from '../../../../shared/records/plan'
import { appEventBus } from '../../../core/AppEventBus'
import { centsOfYuan } from '../../../core/amounts'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { FilledForm } from '../../../core/FilledForm'
import { getLogger } from '../../../core/log'
import { Observable } from '../../../core/Observable'
import { ObservableList } from '../../../core/ObservableList'
import { appRouter } from '../../../core/router'
import { apiPut } from '../../../net/apiRequest'
import { closeGonePage } from '../../../ui/closeGonePage'
import { CalculatorBtnType } from '../../../ui/keypad/CalculatorBtnType'
import { showCalculatorDialog } from '../../../ui/keypad/CalculatorPanel'
import { whileLoading } from '../../../ui/loading'
import { dismissOverlay } from '../../../ui/overlay'
import { keyboardInputTag, showKeyboardInputSheet } from '../../../ui/sheets/KeyboardInputSheet'
import { showToast } from '../../../ui/toast'
import { loadPlanCovers } from '../../plan/loadPlanCovers'
import { pickCoverOrPhoto } from '../../plan/pickCoverOrPhoto'
import type { SavingsPlanForm } from '../../plan/SavingsPlanForm'
import { WishCompletedEvent } from '../events'

/** A wish that has come true: what it was, what it cost, and its story. */
export class WishCompleteViewModel extends BaseViewModel {
  readonly title: Observable<string>
  readonly remark: Observable<string>
  /** cents */
  readonly target: Observable<number>
  readonly cover: Observable<string>
  readonly covers = new ObservableList<PlanCoverModel>()
  private readonly form: FilledForm
  private readonly requestId = generateCompactUuid()
  private isSending = false

  constructor(readonly completedWish: SavingsPlanForm) {
    super()
    this.title = new Observable(completedWish.title)
    this.remark = new Observable(completedWish.remark ?? '')
    this.target = new Observable(completedWish.target)
    this.cover = new Observable(completedWish.cover)
    this.form = new FilledForm([this.title, this.remark, this.target, this.cover])
  }

  override initViewModel(): void {
    this.watchObservables([this.title, this.remark, this.target, this.cover])
    void loadPlanCovers(this.covers)
    trackEvent('wish_complete_show')
  }

  override get isHalfFilled(): boolean {
    return this.form.isChanged
  }

  editWishTitle(): void {
    void showKeyboardInputSheet({
      hintText: '点击输入心愿名称 (8个字)',
      hintColor: 'rgb(0 0 0 / 40%)',
      maxLength: 8,
      onSubmit: (text) => {
        if (text.trim() === '') return
        this.title.value = text
        dismissOverlay(keyboardInputTag)
      },
    })
  }

  async editSpentAmount(): Promise<void> {
    await showCalculatorDialog({
      onConfirm: (key, yuan) => {
        if (key !== CalculatorBtnType.save) return
        if (yuan > 0) this.target.value = centsOfYuan(yuan)
        else showToast('金额需要大于0')
      },
    })
  }

  async pickWishCover(): Promise<void> {
    const cover = await pickCoverOrPhoto(this.covers, this.cover.value)
    if (cover) this.cover.value = cover
  }

  async submitWishCompletion(): Promise<void> {
    const [title, target] = [this.title.value, this.target.value]
    if (title === '' || target < 1) return showToast('请完善心愿信息')
    if (this.isSending) return
    this.isSending = true
    const body = { cover: this.cover.value, remark: this.remark.value, target, title }
    const { requestId } = this
    const reply = await whileLoading(() =>
      apiPut(`/api/wish/complete/${this.completedWish.id}`, body, null, { requestId }),
    )
    this.isSending = false
    // The partner has completed or deleted it.
    if (reply.code === 404) closeGonePage(this)
    if (!reply.isSuccess) return getLogger('WishCompleteViewModel').warning('submit error')
    showToast('成功完成心愿')
    appRouter().popPageOf(this)
    appEventBus().fireEvent(new WishCompletedEvent())
  }
}
