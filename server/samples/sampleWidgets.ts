import { AppWidgetType } from '../../shared/records/widget'
import type { Book } from '../core/book'
import type { Change } from '../core/database'
import type { Category } from '../core/schema'
import { addWidget } from '../features/widget/store'

const widgets: [type: AppWidgetType, categories: string[]][] = [
  [AppWidgetType.small2, ['餐饮', '交通']],
  [AppWidgetType.small1, ['奶茶']],
  [AppWidgetType.mid, ['蔬菜', '水果', '咖啡', '购物']],
]

/** One of each kind, for the phone's home screen. */
export async function addSampleWidgets(change: Change, book: Book, categories: Category[]): Promise<void> {
  for (const [{ image }, names] of widgets) {
    const categoryIds = names.flatMap((name) => categories.find((one) => one.name === name)?.id ?? [])
    await addWidget(change, book, { image, categoryIds })
  }
}
