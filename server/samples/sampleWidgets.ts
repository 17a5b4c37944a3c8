import { AppWidgetType } from '../../shared/records/widget'
import type { Book } from '../core/book'
import type { Change } from '../core/database'
import type { Category } from '../core/schema'
import { addWidget } from '../features/widget/store'

const widgets: [type: AppWidgetType, categories: string[]][] = [
  [AppWidgetType.mid, ['餐饮', '交通', '咖啡', '奶茶']],
  [AppWidgetType.small1, ['餐饮']],
  [AppWidgetType.small2, ['蔬菜', '水果']],
]

/** One of each kind, for the phone's home screen. */
export async function addSampleWidgets(change: Change, book: Book, categories: Category[]): Promise<void> {
  for (const [{ image }, names] of widgets) {
    const categoryIds = names.flatMap((name) => categories.find((one) => one.name === name)?.id ?? [])
    await addWidget(change, book, { image, categoryIds })
  }
}
