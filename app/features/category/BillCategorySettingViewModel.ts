import { jsonMapOf, readJsonString } from '../../../shared/json'
import { FlowType } from '../../../shared/records/bill'
import { TransferType } from '../../../shared/records/billChoices'
import {
  type BillCategoryModel,
  type CategoryUsageGroupsModel,
  categoryListForType,
} from '../../../shared/records/category'
import { generateCompactUuid } from '../../../shared/records/message'
import { appEventBus } from '../../core/AppEventBus'
import { trackCmgoEvent, trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { briefWait, runWithDelayedLoading } from '../../ui/loading'
import { dismissOverlay } from '../../ui/overlay'
import { moved } from '../../ui/ReorderList'
import { showToast } from '../../ui/toast'
import { showCategoryCreateDialog } from './BillCategoryCreateDialog'
import { billCategoryRepository, type CategoryFace } from './BillCategoryRepository'
import { askCategoryDeletion } from './categoryDeletion'
import { BillCategoryDidChangedEvent, HomeAppConfigDidChangedEvent } from './events'
import { openCategoryDataTransfer } from './openCategorySettings'

/** Arranges the book's categories: which are in use, in which order, how they are called. */
export class BillCategorySettingViewModel extends BaseViewModel {
  readonly flowType: Observable<FlowType>
  private readonly repository = billCategoryRepository()
  /** As arranged here; the server's own as soon as they come. */
  readonly shownConfig = new Observable(this.repository.categoryConfig)
  private readonly from: string

  constructor(extra: unknown) {
    super()
    const given = jsonMapOf(extra)
    this.from = readJsonString(given, 'from')
    const isIncome = readJsonString(given, 'tabType') === FlowType.income.value
    this.flowType = new Observable<FlowType>(isIncome ? FlowType.income : FlowType.expense)
  }

  override initViewModel(): void {
    trackEvent('manage_category_show', { from: this.from })
    this.watchObservables([this.flowType, this.shownConfig])
    const show = () => {
      this.shownConfig.value = this.repository.categoryConfig
    }
    const key = generateCompactUuid()
    const bus = appEventBus()
    this.keep(
      bus.subscribeEvent(BillCategoryDidChangedEvent, show, `${key}BillCategoryDidChangedEvent`),
      bus.subscribeEvent(HomeAppConfigDidChangedEvent, show, `${key}HomeAppConfigDidChangedEvent`),
    )
    void this.repository.fetchCategoryIcons()
    void this.repository.fetchCategoryConfig()
  }

  /** Takes a category out of use, or into it. */
  async toggleCategoryActive(category: BillCategoryModel, isActive: boolean): Promise<void> {
    const { active, in_active } = this.group
    if (isActive && active.length < 2) return showToast('至少保留一个分类')
    const others = (list: BillCategoryModel[]) => list.filter(({ id }) => id !== category.id)
    await this.arrange(
      isActive
        ? { active: others(active), in_active: [category, ...in_active] }
        : { active: [...active, category], in_active: others(in_active) },
    )
  }

  async reorderActiveCategories(from: number, to: number): Promise<void> {
    await this.arrange({ ...this.group, active: [...moved(this.group.active, from, to)] })
  }

  /** Without a category for a new one. */
  async openCategoryEditor(category?: BillCategoryModel): Promise<void> {
    const groups = await runWithDelayedLoading(briefWait, () =>
      this.repository.fetchCategoryIcons({ isAsked: true }),
    )
    const requestId = generateCompactUuid()
    showCategoryCreateDialog({
      category,
      groups,
      onConfirm: (face, tag) => this.submitCategoryEditor(face, tag, requestId, category),
    })
  }

  /** A category is deleted with its bills only after a clear word. */
  async confirmCategoryDeletion({ id }: BillCategoryModel): Promise<void> {
    // The partner may have used it since this page was opened.
    const isFresh = await runWithDelayedLoading(briefWait, this.repository.fetchCategoryConfig)
    if (!isFresh) return showToast('暂时无法确认该类目下的账单，请稍后再试')
    const category = this.group.in_active.find((other) => other.id === id)
    if (!category) return
    const answer = await askCategoryDeletion(category)
    if (answer === 'transfer') await openCategoryDataTransfer(id)
    if (answer === 'delete') await this.repository.deleteCategoryWithTransfer(TransferType.deleteAll, id)
  }

  private get group(): CategoryUsageGroupsModel {
    return categoryListForType(this.shownConfig.value, this.flowType.value)
  }

  private async arrange(group: CategoryUsageGroupsModel): Promise<void> {
    const kind = this.flowType.value === FlowType.income ? 'income' : 'expense'
    this.shownConfig.value = { ...this.shownConfig.value, [kind]: group }
    const isSaved = await this.repository.saveCategoryOrder(this.shownConfig.value)
    if (isSaved) return
    // What wasn't saved mustn't look done, also where the server can't be asked.
    this.shownConfig.value = this.repository.categoryConfig
    await this.repository.fetchCategoryConfig()
  }

  private async submitCategoryEditor(
    face: CategoryFace,
    tag: string,
    requestId: string,
    category?: BillCategoryModel,
  ): Promise<void> {
    const isSaved = category
      ? await this.repository.renameCategory(category, face)
      : await this.repository.createCustomCategory(face, this.flowType.value, requestId)
    if (!isSaved) return
    trackCmgoEvent('LM.DIY.SUC')
    trackEvent('manage_category', { category_name: face.name })
    dismissOverlay(tag)
  }
}
