import { formatPlaceholders } from '../../../shared/placeholders'
import type { BillCategoryModel } from '../../../shared/records/category'
import { generateCompactUuid } from '../../../shared/records/message'
import { type AppWidgetItemModel, AppWidgetModel, AppWidgetType } from '../../../shared/records/widget'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { FilledForm } from '../../core/FilledForm'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { apiDelete, apiPost, apiPut } from '../../net/apiRequest'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'

/** What the list page is told of a widget. */
export const deleted = 2
const changed = 3

/** Fills the places of a widget with categories. */
export class AppWidgetEditorVM extends BaseViewModel {
  /** The filled places, which are always the first ones. */
  readonly slotItems: Observable<AppWidgetItemModel[]>
  private readonly form: FilledForm
  /** Names the new widget until it is saved: a call that is repeated makes no second one. */
  private readonly requestId = generateCompactUuid()
  private isSaving = false

  constructor(
    readonly type: AppWidgetType,
    /** null for a new one. */
    private readonly snapshot: AppWidgetModel | null,
  ) {
    super()
    this.slotItems = new Observable(snapshot?.items?.slice(0, type.slots) ?? [])
    this.form = new FilledForm([this.slotItems])
  }

  override initViewModel(): void {
    this.watchObservables([this.slotItems])
    trackEvent('widget_edit_show')
  }

  override get isHalfFilled(): boolean {
    return this.form.isChanged
  }

  get isNew(): boolean {
    return this.snapshot === null
  }

  /** An empty text for an empty place. */
  get slotIcons(): string[] {
    return Array.from({ length: this.type.slots }, (_, i) => this.slotItems.value[i]?.amount_type_icon ?? '')
  }

  async pickSlotCategory(index: number): Promise<void> {
    const { showAppWidgetCategoryPicker } = await import('./AppWidgetCategoryPickerDialog')
    const picked = await showAppWidgetCategoryPicker(this.slotItems.value[index]?.amount_type_id)
    if (picked) this.placeSlotCategory(index, picked)
  }

  /** Whichever empty place was tapped, the first one is filled. */
  placeSlotCategory(index: number, { id, name, icon }: BillCategoryModel): void {
    const item = { amount_type_id: id, amount_type_name: name, amount_type_icon: icon }
    const items = [...this.slotItems.value]
    items[Math.min(index, items.length)] = item
    this.slotItems.value = items
  }

  removeSlotCategory(index: number): void {
    this.slotItems.value = this.slotItems.value.filter((_, other) => other !== index)
  }

  async confirmAppWidgetEdit(): Promise<void> {
    if (this.slotItems.value.length === 0) return showToast('请完善小组件信息')
    const body = AppWidgetModel.toJson(this.edited)
    if (this.snapshot && AppWidgetModel.areEqual(this.snapshot, AppWidgetModel.fromJson(body)))
      return appRouter().popPageOf(this)
    if (this.isSaving) return
    this.isSaving = true
    this.trackAppWidgetSaved()
    const path = `/api/widget/quick/${this.type.family}`
    const { code, isSuccess } = await whileLoading(() =>
      this.isNew
        ? apiPost(path, body, null, { requestId: this.requestId })
        : apiPut(formatPlaceholders(`${path}/%1`, [this.edited.id]), body),
    )
    this.isSaving = false
    if (code === 404 && this.snapshot) return this.closeDeleted(this.snapshot)
    if (!isSuccess) return
    showToast(this.isNew ? '保存成功' : '修改成功')
    appRouter().popPageOf(
      this,
      this.isNew ? undefined : AppWidgetModel.fromJson({ ...body, action: changed }),
    )
  }

  async deleteAppWidget(): Promise<void> {
    const { snapshot } = this
    if (!snapshot) return
    const path = formatPlaceholders('/api/widget/%1', [snapshot.id])
    // The same name for each try: when the first answer was lost, the second tells that it is done.
    const options = { requestId: `delete-${path}` }
    const { code } = await whileLoading(() => apiDelete(path, null, undefined, options))
    if (code === 200) showToast('删除成功')
    // In another window somebody was quicker.
    if (code === 200 || code === 404) this.closeDeleted(snapshot)
  }

  private closeDeleted(widget: AppWidgetModel): void {
    appRouter().popPageOf(this, { ...AppWidgetModel.copy(widget), action: deleted })
  }

  private get edited(): AppWidgetModel {
    const base = this.snapshot ?? AppWidgetModel.fromJson({ id: -1, image: this.type.image })
    return { ...base, items: this.slotItems.value }
  }

  private trackAppWidgetSaved(): void {
    const names = this.slotItems.value.map(({ amount_type_name }) => amount_type_name)
    trackEvent('widget_suc', {
      type: '快捷记账',
      size: this.type === AppWidgetType.mid ? '中' : '小',
      action: this.isNew ? 'add' : 'edit',
      bill_category: `[${names.join(', ')}]`,
    })
  }
}
