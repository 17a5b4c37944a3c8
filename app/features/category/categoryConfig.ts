import type { BillFlowModel, BillFlowRequest } from '../../../shared/records/bill'
import { FlowType } from '../../../shared/records/bill'
import {
  AppTypesConfig,
  type CategoryTypesV3Model,
  categoryImageByName,
} from '../../../shared/records/category'
import { appEventBus } from '../../core/AppEventBus'
import { removeStoreValue, setStoreValue } from '../../core/StoreBox'
import { commonStore, readStoredRecord } from '../../core/stores'
import { apiGet } from '../../net/apiRequest'
import { HomeAppConfigDidChangedEvent } from './events'

const key = 'app_configs'
const remarksKept = 3

/** The categories as last loaded; none before the first time. */
export function readAppTypesConfig(): AppTypesConfig | null {
  return readStoredRecord(commonStore(), key, AppTypesConfig)
}

export function saveAppTypesConfig(config: AppTypesConfig): void {
  setStoreValue(AppTypesConfig.toJson(config), key, commonStore())
}

export function removeAppTypesConfig(): void {
  removeStoreValue(key, commonStore())
}

/** False when the stored categories had to stay. */
export async function refreshHomeAppConfig(): Promise<boolean> {
  const config = (await apiGet('/api/configs/v2', AppTypesConfig)).dataOnSuccess
  if (!config || config.types.expense.length === 0 || config.types.income.length === 0) return false
  saveAppTypesConfig(config)
  appEventBus().fireEvent(new HomeAppConfigDidChangedEvent())
  return true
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

/** The picture of a bill's category: that of today, else the one it was saved with. */
export function flowCategoryIcon(bill: BillFlowModel, config: AppTypesConfig | null): string {
  return (config && categoryImageByName(config, bill.amount_type)) || bill.amount_type_icon
}
