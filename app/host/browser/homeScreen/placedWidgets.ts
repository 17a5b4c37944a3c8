import { isJsonObject, readJsonInt, readJsonString } from '../../../../shared/json'
import { Listeners } from '../../../core/Observable'
import { PanelSetting } from '../../PanelSetting'

export type WidgetSize = 'small' | 'middle'

export interface PlacedWidget {
  /** The home screen's own name for it. */
  widgetId: string
  size: WidgetSize
  /** Which of the app's it shows; 0 for one that is still empty. */
  id: number
}

/** All of them as JSON, in their order. */
export const placedSetting = new PanelSetting<string>('homeScreen.widgets', '[]')
/** A home screen may refuse to have widgets placed by apps. */
export const takesWidgets = new PanelSetting<boolean>('homeScreen.takesWidgets', true)
/** The widget for which the app is asked what it shall show; empty when there is none. */
export const askedFor = new PanelSetting<string>('homeScreen.askedFor', '')

/** The app says that the book has changed. */
export const bookChanges = new Listeners()

export function readPlaced(text: string): PlacedWidget[] {
  const list: unknown = JSON.parse(text)
  if (!Array.isArray(list)) return []
  return list.filter(isJsonObject).map((json) => ({
    widgetId: readJsonString(json, 'widgetId'),
    size: json.size === 'middle' ? 'middle' : 'small',
    id: readJsonInt(json, 'id'),
  }))
}

export const placedWidgets = (): PlacedWidget[] => readPlaced(placedSetting.value)

function keep(widgets: PlacedWidget[]): void {
  placedSetting.value = JSON.stringify(widgets)
}

/** Gives its name. */
export function placeWidget(size: WidgetSize, id = 0): string {
  const widgetId = String(Date.now())
  keep([...placedWidgets(), { widgetId, size, id }])
  return widgetId
}

/** It keeps its size. */
export function fillWidget(widgetId: string, id: number): void {
  keep(placedWidgets().map((widget) => (widget.widgetId === widgetId ? { ...widget, id } : widget)))
}

export function takeWidgetAway(widgetId: string): void {
  keep(placedWidgets().filter((widget) => widget.widgetId !== widgetId))
}
