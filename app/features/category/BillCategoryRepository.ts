import { formatPlaceholders } from '../../../shared/placeholders'
import type { FlowType } from '../../../shared/records/bill'
import type { TransferType } from '../../../shared/records/billChoices'
import {
  type BillCategoryModel,
  type CategoryTypesV3Model,
  type CategoryUsageGroupsModel,
  categoryListForType,
  type TypeIconModel,
  TypeIconsModel,
} from '../../../shared/records/category'
import { appEventBus } from '../../core/AppEventBus'
import { single } from '../../core/single'
import { updateAppWidgets } from '../../host/appWidgets'
import type { ApiResponse } from '../../net/ApiResponse'
import { apiGet, apiPost, apiPut, type RequestOptions } from '../../net/apiRequest'
import { whileLoading } from '../../ui/loading'
import { ShowReultTypeEnum, showResultToast } from '../../ui/resultToast'
import { showToast } from '../../ui/toast'
import { BillChangeEvent } from '../bill/events'
import { cachedCategoryConfig, refreshHomeAppConfig } from './categoryConfig'

/** What a person chooses for a category. */
export interface CategoryFace {
  name: string
  icon: string
}

interface Transfer {
  toTypeId: number
  transferIds: number[]
}

/**
 * The book's categories and what people change of them. One for all pages: what one changes the others show. Each change
 * loads them anew; when that fails they stay as they were.
 */
export class BillCategoryRepository {
  private iconChoices: readonly TypeIconModel[] = []

  get categoryConfig(): CategoryTypesV3Model {
    return cachedCategoryConfig()
  }

  readonly fetchCategoryConfig = refreshHomeAppConfig

  /** Loaded once; nothing while they can't be had. */
  async fetchCategoryIcons(options?: RequestOptions): Promise<readonly TypeIconModel[]> {
    if (this.iconChoices.length === 0) {
      const reply = await apiGet('/api/config/icon', TypeIconsModel, undefined, options)
      this.iconChoices = reply.dataOnSuccess?.type_icons ?? []
    }
    return this.iconChoices
  }

  /** Order and use of all categories. */
  async saveCategoryOrder({ expense, income }: CategoryTypesV3Model): Promise<boolean> {
    const body = { expense: idsOf(expense), income: idsOf(income) }
    return this.save(() => apiPut('/api/config/type', body), '修改成功')
  }

  /** `requestId` stays the same until the category is there: a second try makes no second one. */
  async createCustomCategory(face: CategoryFace, type: FlowType, requestId: string): Promise<boolean> {
    if (findCategoryInGroup(categoryListForType(this.categoryConfig, type), face.name)) return refuseName()
    const body = { ...face, flow_type: type.value }
    return this.save(() => apiPost('/api/config/type', body, null, { requestId }), '保存成功')
  }

  async renameCategory({ id, name }: BillCategoryModel, face: CategoryFace): Promise<boolean> {
    if (face.name !== name && findCategoryByName(this.categoryConfig, face.name)) return refuseName()
    const path = formatPlaceholders('/api/config/type/%1', [id])
    const isSaved = await this.save(() => apiPut(path, { ...face }), '修改成功')
    if (isSaved) appEventBus().fireEvent(new BillChangeEvent())
    return isSaved
  }

  async deleteCategoryWithTransfer(
    type: TransferType,
    fromId: number,
    transfer?: Transfer,
  ): Promise<boolean> {
    const body = {
      from_type_id: fromId,
      transfer_type: type.number,
      to_type_id: transfer?.toTypeId ?? null,
      transfer_ids: transfer?.transferIds ?? null,
    }
    const options = {
      // The same name for each try: when the first answer was lost, the second tells that it is done.
      requestId: `delete-category-${fromId}`,
      // How a transfer ends is told by a notice of its own.
      isAsked: !transfer,
    }
    const isDone = await this.change(
      async () => {
        const reply = await apiPost('/api/config/type/delete', body, null, options)
        if (reply.isSuccess) updateAppWidgets()
        return reply
      },
      transfer ? '数据转移中' : undefined,
    )
    if (isDone) appEventBus().fireEvent(new BillChangeEvent())
    if (!transfer) {
      if (isDone) showToast('删除成功')
    } else if (isDone) showResultToast(ShowReultTypeEnum.succeed, '数据转移成功')
    else showResultToast(ShowReultTypeEnum.failed, '数据转移失败')
    return isDone
  }

  private async save(call: () => Promise<ApiResponse<unknown>>, doneText: string): Promise<boolean> {
    const isSaved = await this.change(call)
    if (isSaved) showToast(doneText)
    return isSaved
  }

  private change(call: () => Promise<ApiResponse<unknown>>, text?: string): Promise<boolean> {
    return whileLoading(async () => {
      const { isSuccess } = await call()
      if (isSuccess) await this.fetchCategoryConfig()
      return isSuccess
    }, text)
  }
}

export const billCategoryRepository = single(() => new BillCategoryRepository())

function idsOf({ active, in_active }: CategoryUsageGroupsModel) {
  return { active: active.map(({ id }) => id), in_active: in_active.map(({ id }) => id) }
}

function findCategoryInGroup(
  { active, in_active }: CategoryUsageGroupsModel,
  name: string,
): BillCategoryModel | undefined {
  return [...active, ...in_active].find((category) => category.name === name)
}

function findCategoryByName({ income, expense }: CategoryTypesV3Model, name: string) {
  return findCategoryInGroup(income, name) ?? findCategoryInGroup(expense, name)
}

function refuseName(): false {
  showToast('该类目名称已存在')
  return false
}
