import {
  type PlanCoverModel,
  PlanWay,
  type WishItemModel,
  type WishItemPageModel,
} from '../../../../shared/records/plan'
import { centsOfYuan } from '../../../core/amounts'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { ObservableList } from '../../../core/ObservableList'
import { CalculatorBtnType } from '../../../ui/keypad/CalculatorBtnType'
import { showCalculatorDialog } from '../../../ui/keypad/CalculatorPanel'
import type { NetLoadState } from '../../../ui/LoadStatePageScaffold'
import { dismissOverlay } from '../../../ui/overlay'
import { pickPlanDate } from '../../../ui/pickers/FutureDatePicker'
import { keyboardInputTag, showKeyboardInputSheet } from '../../../ui/sheets/KeyboardInputSheet'
import { showToast } from '../../../ui/toast'
import { loadPlanCovers } from '../loadPlanCovers'
import { loadWishItems } from '../loadWishItems'
import { pickCoverOrPhoto } from '../pickCoverOrPhoto'
import {
  amountPerPeriod,
  longestPlanName,
  planPeriodCount,
  planWayOf,
  type SavingsPlanForm,
} from '../SavingsPlanForm'
import { pickSaveWay } from './SaveWaySheet'
import { itemsForAmount, nextSavingItem } from './savingItems'

/** ms in which the things of one way of saving make room for those of another */
const itemsLeaveIn = 200

/** A plan on paper, and what changes it: every editor puts a changed copy in its place. */
export class PlanFormViewModel extends BaseViewModel {
  readonly form: Observable<SavingsPlanForm>
  readonly covers = new ObservableList<PlanCoverModel>()
  readonly wishItemPages = new ObservableList<WishItemPageModel>()
  readonly itemsState = new Observable<NetLoadState>('loading')
  /** Another way of saving was tapped, and its things are about to come. */
  readonly nextWay = new Observable<PlanWay | null>(null)
  private wayChange: ReturnType<typeof setTimeout> | undefined

  constructor(wish: SavingsPlanForm) {
    super()
    this.form = new Observable(wish)
  }

  override initViewModel(): void {
    const { form, covers, wishItemPages, itemsState, nextWay } = this
    this.watchObservables([form, covers, wishItemPages, itemsState, nextWay])
    this.keep(() => clearTimeout(this.wayChange))
    void loadPlanCovers(covers)
    void this.loadItems()
  }

  async loadItems(): Promise<void> {
    this.itemsState.value = 'loading'
    const pages = await loadWishItems()
    this.wishItemPages.replaceObservableList(pages)
    this.itemsState.value = pages.length > 0 ? 'done' : 'error'
  }

  get currentPageItems(): readonly WishItemModel[] {
    return itemsForAmount(this.form.value, this.wishItemPages.items)
  }

  /** What both put aside each time; none until it is chosen for this way of saving. */
  get chosenItem(): WishItemModel | null {
    const { name } = this.form.value.wish_item
    return (!this.nextWay.valueOrNull && this.currentPageItems.find((item) => item.name === name)) || null
  }

  editPlanTitle(): void {
    void showKeyboardInputSheet({
      hintText: '请输入',
      maxLength: longestPlanName,
      onSubmit: (text) => this.renameWishPlan(text),
    })
  }

  renameWishPlan(title: string): void {
    if (title.trim() === '') return
    this.change({ title })
    dismissOverlay(keyboardInputTag)
  }

  editPlanTotal(): void {
    askForAmount((target) => this.changeTerms({ target }))
  }

  /** Whoever saves when they like leaves this open. */
  editPerPersonAmount(): void {
    if (planWayOf(this.form.value) === PlanWay.free) return
    askForAmount((share) => {
      const unit = 2 * share
      this.change({ unit, target: unit * planPeriodCount(this.form.value) })
    })
  }

  async pickPlanStartDate(): Promise<void> {
    const start_time = await pickPlanDate(this.form.value.start_time ?? '')
    if (!start_time) return
    const { end_time } = this.form.value
    if (end_time && start_time > end_time) return showToast('开始日期不能大于结束日期')
    this.changeTerms({ start_time })
  }

  async pickPlanEndDate(): Promise<void> {
    const end_time = await pickPlanDate(this.form.value.end_time)
    if (!end_time) return
    const { start_time } = this.form.value
    if (start_time && end_time < start_time) return showToast('结束日期不能小于开始日期')
    this.changeTerms({ end_time })
  }

  async changePlanCover(): Promise<void> {
    const cover = await pickCoverOrPhoto(this.covers, this.form.value.cover, { opensEmpty: true })
    if (cover) this.change({ cover })
  }

  /** Keeps what was chosen to save. */
  async choosePlanWay(): Promise<void> {
    const way = await pickSaveWay(planWayOf(this.form.value))
    if (way) this.changeTerms({ method: way.value })
  }

  /** Each way has its own things: those of the old one leave first, and what was chosen among them goes. */
  changePlanWay(way: PlanWay): void {
    clearTimeout(this.wayChange)
    this.nextWay.value = way === planWayOf(this.form.value) ? null : way
    if (!this.nextWay.valueOrNull) return
    this.wayChange = setTimeout(() => {
      this.nextWay.value = null
      this.changeTerms({ method: way.value, wish_item: noItem })
    }, itemsLeaveIn)
  }

  selectSavingItem(wish_item: WishItemModel): void {
    this.change({ wish_item })
  }

  cycleSavingItem(step: -1 | 1): void {
    const wish_item = nextSavingItem(this.currentPageItems, this.form.value.wish_item, step)
    if (wish_item) this.change({ wish_item })
  }

  protected change(values: Partial<SavingsPlanForm>): void {
    this.form.value = { ...this.form.value, ...values }
  }

  /** And with them what each period asks for. */
  protected changeTerms(values: Partial<SavingsPlanForm>): void {
    const form = { ...this.form.value, ...values }
    this.form.value = { ...form, unit: amountPerPeriod(form) }
  }
}

const noItem: WishItemModel = { name: '', url: '', self_url: '', other_url: '', quantifier: '' }

function askForAmount(take: (cents: number) => void): void {
  void showCalculatorDialog({
    onConfirm: (key, yuan) => key === CalculatorBtnType.save && take(centsOfYuan(yuan)),
  })
}
