import { useState, useSyncExternalStore } from 'react'
import type { BillFlowRequest } from '../../../shared/records/bill'
import { FlowType, flowTypeFromValue } from '../../../shared/records/bill'
import { AppTypesConfig, CategoryTypesV3Model, categoryImageByName } from '../../../shared/records/category'
import { generateCompactUuid } from '../../../shared/records/message'
import { AnswerOrder } from '../../core/AnswerOrder'
import { appEventBus } from '../../core/AppEventBus'
import { removeStoreValue, setStoreValue } from '../../core/StoreBox'
import { single } from '../../core/single'
import { commonStore, readStoredRecord, whenChanged } from '../../core/stores'
import { apiGet } from '../../net/apiRequest'
import { Retry } from '../../net/Retry'
import { currentLoginToken } from '../account/LoginAuthStore'
import { BillCategoryDidChangedEvent, HomeAppConfigDidChangedEvent } from './events'

const key = 'app_configs'
const remarksKept = 3

/** The categories as last loaded; none before the first time. */
export const readAppTypesConfig = whenChanged(commonStore(), key, () =>
  readStoredRecord(commonStore(), key, AppTypesConfig),
)

export function saveAppTypesConfig(config: AppTypesConfig): void {
  setStoreValue(AppTypesConfig.toJson(config), key, commonStore())
}

export function removeAppTypesConfig(): void {
  removeStoreValue(key, commonStore())
}

export function cachedCategoryConfig(): CategoryTypesV3Model {
  return readAppTypesConfig()?.types_v3 ?? CategoryTypesV3Model.fromJson({})
}

/** Of the categories that the bill editor offers. */
export function categoryPictures(): string[] {
  const { expense, income } = cachedCategoryConfig()
  return [expense, income].flatMap(({ active }) => active.map(({ icon }) => icon))
}

const refreshes = single(() => new AnswerOrder())
const retry = single(() => new Retry(refreshHomeAppConfig))

/** False when the stored categories had to stay. */
export async function refreshHomeAppConfig(): Promise<boolean> {
  const token = currentLoginToken()
  const answer = refreshes().ask()
  const reply = await apiGet('/api/configs/v2', AppTypesConfig)
  retry().heed(reply)
  const { dataOnSuccess: config } = reply
  if (!config || reply.isKept || config.types.expense.length === 0 || config.types.income.length === 0)
    return false
  // A late answer brings back neither what has changed since nor the remarks of somebody who has signed out.
  if (token !== currentLoginToken()) return false
  if (answer.isLate()) return true
  answer.take()
  saveAppTypesConfig(config)
  appEventBus().fireEvent(new HomeAppConfigDidChangedEvent())
  appEventBus().fireEvent(new BillCategoryDidChangedEvent())
  return true
}

/** The categories as they are now, for what stays on screen while they change. `listener` names it to the event bus. */
export function useAppTypesConfig(listener?: string): AppTypesConfig | null {
  const [follow] = useState(() => {
    const key = `${listener ?? generateCompactUuid()}BillCategoryDidChangedEvent`
    return (redraw: () => void) => appEventBus().subscribeEvent(BillCategoryDidChangedEvent, redraw, key)
  })
  return useSyncExternalStore(follow, readAppTypesConfig)
}

/** The last remarks of a category with the new one in front. */
function withRemark(types: CategoryTypesV3Model, { flow_type, amount_type_id, remark }: BillFlowRequest) {
  const kind = flow_type === FlowType.income.value ? 'income' : 'expense'
  const active = types[kind].active.map((category) => {
    if (category.id !== amount_type_id || !remark) return category
    const others = category.remarks.filter((other) => other !== remark)
    return { ...category, remarks: [remark, ...others].slice(0, remarksKept) }
  })
  return { ...types, [kind]: { ...types[kind], active } }
}

/** After a bill was saved. Gives the categories as they are now. */
export function rememberCategoryRemark(request: BillFlowRequest): AppTypesConfig | null {
  const config = readAppTypesConfig()
  if (!config || !request.remark) return config
  const changed = { ...config, types_v3: withRemark(config.types_v3, request) }
  saveAppTypesConfig(changed)
  return changed
}

type Categorised = Pick<BillFlowRequest, 'flow_type' | 'amount_type' | 'amount_type_icon'>

/** The picture of a bill's category: that of today, else the one it was saved with, as of what has no category. */
export function flowCategoryIcon(bill: Categorised, config: AppTypesConfig | null): string {
  const type = flowTypeFromValue(bill.flow_type)
  const hasCategory = type === FlowType.expense || type === FlowType.income
  const picture = config && hasCategory && categoryImageByName(config, type, bill.amount_type ?? '')
  return picture || bill.amount_type_icon || ''
}
