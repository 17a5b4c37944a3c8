import type { JsonObject } from '../json'
import {
  type Field,
  lenient,
  listOf,
  objectOf,
  optionalListOf,
  record,
  required,
  strict,
  type ValueOf,
} from '../record'
import { FlowType } from './bill'

export const BillCategoryModel = record({
  id: lenient.int,
  name: lenient.text,
  custom: lenient.flag,
  color: lenient.text,
  icon: lenient.text,
  /** Bills of this category; scheduled bills are counted apart. */
  count: lenient.int,
  regular_count: lenient.int,
  /** The last remarks used with it, newest first. */
  remarks: lenient.texts,
})
export type BillCategoryModel = ValueOf<typeof BillCategoryModel>

export const CategoryUsageGroupsModel = record({
  active: listOf(BillCategoryModel, { refuseOther: true }),
  in_active: listOf(BillCategoryModel, { refuseOther: true }),
})
export type CategoryUsageGroupsModel = ValueOf<typeof CategoryUsageGroupsModel>

export const CategoryTypesV3Model = record({
  income: objectOf(CategoryUsageGroupsModel),
  expense: objectOf(CategoryUsageGroupsModel),
})
export type CategoryTypesV3Model = ValueOf<typeof CategoryTypesV3Model>

/** Categories of the older forms stay as the server sent them. */
const rawObjects: Field<JsonObject[]> = listOf(
  { fromJson: (json) => json, toJson: (json) => json },
  { refuseOther: true },
)

export const CategoryTypesModel = record({ expense: rawObjects, income: rawObjects })
export type CategoryTypesModel = ValueOf<typeof CategoryTypesModel>

/** The bill categories in their three forms, as GET /api/configs/v2 sends them and the app caches them. */
export const AppTypesConfig = record({
  types: objectOf(CategoryTypesModel),
  types_v2: objectOf(CategoryTypesModel),
  types_v3: objectOf(CategoryTypesV3Model),
  store_url: lenient.text,
  keeper_character_keywords: lenient.texts,
})
export type AppTypesConfig = ValueOf<typeof AppTypesConfig>

/** One set of pictures to choose from for a category of one's own. */
export const TypeIconModel = record({ type: required(strict.text), urls: required(strict.optionalTexts) })
export type TypeIconModel = ValueOf<typeof TypeIconModel>

export const TypeIconsModel = record({ type_icons: optionalListOf(TypeIconModel, { skipOther: true }) })
export type TypeIconsModel = ValueOf<typeof TypeIconsModel>

export function categoriesForType(config: AppTypesConfig, type: FlowType): CategoryUsageGroupsModel {
  return categoryListForType(config.types_v3, type)
}

export function categoryListForType(
  { expense, income }: CategoryTypesV3Model,
  type: FlowType,
): CategoryUsageGroupsModel {
  return type === FlowType.expense ? expense : income
}

/**
 * The picture of a category by its name, looked for in the second form first, then in the third. An expense and an
 * income may share a name.
 */
export function categoryImageByName(config: AppTypesConfig, type: FlowType, name: string): string | null {
  const list = type === FlowType.expense ? config.types_v2.expense : config.types_v2.income
  const entry = list.findLast((element) => name in element)?.[name] as JsonObject | undefined
  if (typeof entry?.image === 'string') return entry.image
  const { active, in_active } = categoriesForType(config, type)
  return [...in_active, ...active].findLast((category) => category.name === name)?.icon ?? null
}

export const CurrencyModel = record({
  national_flag: lenient.optionalText,
  currency_code: lenient.optionalText,
  currency_symbol: lenient.optionalText,
})
export type CurrencyModel = ValueOf<typeof CurrencyModel>

/** The yuan is one currency, however its code and flag are written. */
export function isSameCurrency(one: CurrencyModel, other: CurrencyModel): boolean {
  const isYuan = ({ currency_code, currency_symbol }: CurrencyModel) =>
    currency_symbol === '¥' && currency_code?.includes('CNY') === true
  return (
    (isYuan(one) && isYuan(other)) ||
    (one.national_flag === other.national_flag &&
      one.currency_code === other.currency_code &&
      one.currency_symbol === other.currency_symbol)
  )
}

/** The day of the month on which the book's months begin. */
const startDay: Field<number> = {
  ...lenient.int,
  read: (json, key) => lenient.optionalInt.read(json, key) ?? 1,
}
export const StartDayModel = record({ start_day: startDay })
