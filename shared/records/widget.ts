import { enumeration, type MemberOf } from '../enumeration'
import type { JsonObject } from '../json'
import { lenient, listOf, optionalListOf, type RecordType, record, type ValueOf } from '../record'

const templates = 'assets/images/mine/widget'

/** The widgets for the phone's home screen. `size` is their name there, `family` their place on the server. */
export const AppWidgetType = enumeration('AppWidgetType', {
  mid: {
    label: '快捷记账-中',
    size: 'middle',
    family: 'middle',
    slots: 4,
    image: `${templates}/home_record_mid.webp`,
  },
  small1: {
    label: '快捷记账1-小',
    size: 'single',
    family: 'small',
    slots: 1,
    image: `${templates}/home_record_small_1.webp`,
  },
  small2: {
    label: '快捷记账2-小',
    size: 'double',
    family: 'small',
    slots: 2,
    image: `${templates}/home_record_small_2.webp`,
  },
})
export type AppWidgetType = MemberOf<typeof AppWidgetType>

/** Its picture tells the type. */
export function appWidgetTypeOf({ image }: Pick<AppWidgetModel, 'image'>): AppWidgetType {
  if (image.includes('small_1')) return AppWidgetType.small1
  return image.includes('small_2') ? AppWidgetType.small2 : AppWidgetType.mid
}

const appWidgetItem = record({
  amount_type_id: lenient.int,
  amount_type_icon: lenient.text,
  amount_type_name: lenient.text,
})

/** A category that a tap begins a bill with; without an id an empty place. */
export type AppWidgetItemModel = ValueOf<typeof appWidgetItem>

export const AppWidgetItemModel = {
  fromJson: appWidgetItem.fromJson,
  toJson: ({ amount_type_id, amount_type_name, amount_type_icon }: AppWidgetItemModel): JsonObject => ({
    ...(amount_type_id > 0 && { amount_type_id }),
    amount_type_name,
    amount_type_icon,
  }),
  areEqual: (one: AppWidgetItemModel, other: AppWidgetItemModel): boolean =>
    one.amount_type_id === other.amount_type_id &&
    one.amount_type_icon === other.amount_type_icon &&
    one.amount_type_name === other.amount_type_name,
}

const appWidget = record({
  id: lenient.int,
  /** Cents. */
  expense_today: lenient.int,
  image: lenient.text,
  name: lenient.text,
  items: optionalListOf(appWidgetItem),
  /** What the editor has done with it: 2 deleted, 3 changed. */
  action: lenient.int,
})

/** What somebody wants to have on a widget. */
export type AppWidgetModel = ValueOf<typeof appWidget>

export const AppWidgetModel = {
  fromJson: appWidget.fromJson,
  /** As it is sent: today's expense is the server's to tell. */
  toJson: ({ id, expense_today, name, image, items }: AppWidgetModel): JsonObject => ({
    ...(id > 0 && { id }),
    amount: expense_today,
    name,
    image,
    ...(items?.length && { items: items.map(AppWidgetItemModel.toJson) }),
  }),
  copy: (widget: AppWidgetModel): AppWidgetModel => ({
    ...widget,
    items: widget.items && [...widget.items],
    action: 0,
  }),
  areEqual: (one: AppWidgetModel, other: AppWidgetModel): boolean =>
    compared.every((key) => one[key] === other[key]) && haveSameItems(one.items, other.items),
}

const compared = ['id', 'expense_today', 'image', 'name', 'action'] as const

function haveSameItems(one: AppWidgetItemModel[] | null, other: AppWidgetItemModel[] | null): boolean {
  if (!one || !other) return one === other
  return (
    one.length === other.length &&
    one.every((item, index) => {
      const counterpart = other[index]
      return counterpart !== undefined && AppWidgetItemModel.areEqual(item, counterpart)
    })
  )
}

const widgets = listOf(appWidget as RecordType<AppWidgetModel>)

export const AppWidgetListModel = record({ small_quick: widgets, middle_quick: widgets })
export type AppWidgetListModel = ValueOf<typeof AppWidgetListModel>
