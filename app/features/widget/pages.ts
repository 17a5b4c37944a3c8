import { isJsonObject, jsonMapOf } from '../../../shared/json'
import { AppWidgetModel, AppWidgetType } from '../../../shared/records/widget'
import { definePage, type FeaturePages } from '../../core/router'
import { AppWidgetEditorPage } from './AppWidgetEditorPage'
import { AppWidgetEditorVM } from './AppWidgetEditorVM'
import { AppWidgetGalleryPage, AppWidgetGalleryVM } from './AppWidgetGalleryPage'
import { MyAppWidgetsPage } from './MyAppWidgetsPage'
import { MyAppWidgetsVM } from './MyAppWidgetsVM'

const text = (value: unknown) => (typeof value === 'string' ? value : undefined)

export const pages: FeaturePages = {
  /** Takes {showMine}, whether a way leads to the person's own. */
  '/mine/appwidget/detail': definePage({
    viewModel: ({ extra }) => new AppWidgetGalleryVM(jsonMapOf(extra).showMine !== false),
    view: AppWidgetGalleryPage,
  }),
  /** Takes {size, widgetId}: for a widget on the home screen that asks what it shall show. */
  '/mine/appwidget/me': definePage({
    viewModel({ extra }) {
      const { size, widgetId } = jsonMapOf(extra)
      return new MyAppWidgetsVM(text(size), text(widgetId))
    },
    view: MyAppWidgetsPage,
  }),
  /** Takes {type, data}. Gives the widget back when it has changed or is gone. */
  '/mine/appwidget/edit': definePage({
    viewModel({ extra }) {
      const { type, data } = jsonMapOf(extra)
      return new AppWidgetEditorVM(
        AppWidgetType.members.find((member) => member === type) ?? AppWidgetType.mid,
        isJsonObject(data) ? AppWidgetModel.fromJson(data) : null,
      )
    },
    view: AppWidgetEditorPage,
  }),
}
