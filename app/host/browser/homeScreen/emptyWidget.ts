import { appWidgetsChannelName } from '../../appWidgets'
import { host } from '../../bridge'
import { openApp } from '../links'
import { askedFor, placedWidgets, placeWidget, type WidgetSize } from './placedWidgets'

/** By hand: the app is to say what shall stand on it. */
export async function addEmptyWidget(size: WidgetSize): Promise<void> {
  askedFor.value = placeWidget(size)
  if (openApp()) await askApp()
}

/** Also after a start of the app that this has caused. */
export async function askApp(): Promise<void> {
  const widget = placedWidgets().find(({ widgetId }) => widgetId === askedFor.value)
  if (widget?.id !== 0) return
  await host.whenAppListens(appWidgetsChannelName)
  await host.call(appWidgetsChannelName, 'updateWidget', { size: widget.size })
}
