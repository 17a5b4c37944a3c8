import { type BillFlowModel, FlowType, flowTypeFromValue } from '../../../shared/records/bill'
import type { AppTypesConfig } from '../../../shared/records/category'
import saving from '../../ui/icons/saving.svg'
import { RoundedImage } from '../../ui/pictures'
import { flowCategoryIcon } from './categoryConfig'

interface Props {
  bill: BillFlowModel
  config: AppTypesConfig | null
  size: number
}

/** The picture of a bill: its category's, or that of all savings. */
export function CategoryIcon({ bill, config, size }: Props) {
  if (flowTypeFromValue(bill.flow_type) !== FlowType.store)
    return <RoundedImage source={flowCategoryIcon(bill, config)} width={size} />
  const picture = config?.store_url
  return picture ? (
    <RoundedImage source={picture} width={size} />
  ) : (
    <img src={saving} alt="" width={size} height={size} />
  )
}
