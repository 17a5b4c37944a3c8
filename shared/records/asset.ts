import {
  type Field,
  lenient,
  listOf,
  optionalListOf,
  optionalObjectOf,
  type RecordType,
  record,
  strict,
  type ValueOf,
} from '../record'
import { BillFlowModel } from './bill'
import { AssetDetailTypeEnum } from './billChoices'

/** An account in which somebody keeps money, such as a bank card. One that isn't saved yet has no id. */
export const AssetAccountModel = record({
  id: strict.optionalInt,
  icon: strict.optionalText,
  name: strict.optionalText,
  /** cents */
  balance: strict.optionalInt,
  /** Of its kind, such as a bank. */
  type_name: strict.optionalText,
})
export type AssetAccountModel = ValueOf<typeof AssetAccountModel>

export const NetAssetsModel = record({ net_assets: lenient.int, list: listOf(AssetAccountModel) })
export type NetAssetsModel = ValueOf<typeof NetAssetsModel>

/** A kind of account, and what there is of it, such as the banks of a bank card. */
export interface AssetTypeModel {
  name: string
  icon: string
  child: AssetTypeModel[]
}

const types: Field<AssetTypeModel[]> = {
  read: (json, key) => listOf(AssetTypeModel, { refuseOther: true }).read(json, key),
  write: (list) => list.map(AssetTypeModel.toJson),
}
export const AssetTypeModel: RecordType<AssetTypeModel> = record({
  name: lenient.text,
  icon: lenient.text,
  child: types,
})

const typeList = record({ type_list: types })
export type AssetTypeListModel = ValueOf<typeof typeList>
/** Written it looks like a kind itself. */
export const AssetTypeListModel: RecordType<AssetTypeListModel> = {
  ...typeList,
  toJson: ({ type_list }) => ({ child: types.write(type_list) }),
}

const entry = {
  id: strict.optionalInt,
  amount: strict.optionalInt,
  match_id: strict.optionalInt,
  user_id: strict.optionalInt,
  nickname: strict.optionalText,
  icon: strict.optionalText,
}

/** A balance that was typed anew. */
export const BalanceChangeModel = record({ ...entry, from: strict.optionalInt, to: strict.optionalInt })
export type BalanceChangeModel = ValueOf<typeof BalanceChangeModel>

/** Money that came from another account, or went there. */
export const AssetTransferModel = record({ ...entry, remark: strict.optionalText })
export type AssetTransferModel = ValueOf<typeof AssetTransferModel>

const entryType: Field<AssetDetailTypeEnum | null> = {
  read(json, key) {
    const value = json[key]
    if (typeof value !== 'string') return null
    const type = AssetDetailTypeEnum.members.find((member) => member.value === value)
    if (!type) throw new TypeError(`"${key}" is no kind of entry: ${value}`)
    return type
  },
  write: (type) => type?.value ?? null,
}

/** What has moved an account. */
export const AssetFlowItemModel = record({
  flow: optionalObjectOf(BillFlowModel),
  record: optionalObjectOf(BalanceChangeModel),
  type: entryType,
  transfer: optionalObjectOf(AssetTransferModel),
})
export type AssetFlowItemModel = ValueOf<typeof AssetFlowItemModel>

export const AssetDayFlowsModel = record({
  date: strict.text,
  income: strict.int,
  expense: strict.int,
  list: optionalListOf(AssetFlowItemModel),
})
export type AssetDayFlowsModel = ValueOf<typeof AssetDayFlowsModel>

const days = optionalListOf(AssetDayFlowsModel)

/** An account and one month of its history. */
export const AssetDetailModel = record({
  asset: optionalObjectOf(AssetAccountModel),
  list: { ...days, write: (value) => days.write(value ?? []) } satisfies typeof days,
})
export type AssetDetailModel = ValueOf<typeof AssetDetailModel>
