import { getLogger } from '../core/log'
import { Listeners } from '../core/Observable'
import { single } from '../core/single'
import { host } from './bridge'

/** The app's widgets on the phone's home screen. They draw themselves. */
export const appWidgetsChannelName = 'widget_channel'

/** They look at the book anew. */
export const updateAppWidgets = (): void => tell('updateWidget')

/** Asks the phone to place one. How that ends comes back as a call of its own. */
export function addAppWidget(size: string, id: number): Promise<boolean> {
  return ask('addWidget', 'addWidget', { id, size })
}

/** Somebody has chosen what a widget shows. */
export const widgetChoices = single(() => new Listeners())

/** What was chosen for a widget that was placed by hand; -1 when the person leaves without a choice. */
export function selectWidgetComponent(id: number): void {
  tell('onComponentSelect', { id })
  widgetChoices().notify()
}

/** What a widget that lies there already shows from now on. */
export function updateAppWidgetTemplate(id: number, widgetId: string): void {
  tell('onUpdateWidgetTemplate', { type: 'small', id, widgetId })
  widgetChoices().notify()
}

export const isAppWidgetAdded = (): Promise<boolean> => ask('isAppWidgetAdded', 'isWidgetInstalled')

function tell(method: string, argument?: object): void {
  host.invoke(appWidgetsChannelName, method, argument).catch(() => {})
}

/** A phone that can't answer says no. */
async function ask(method: string, name: string, argument?: object): Promise<boolean> {
  try {
    return await host.invoke<boolean>(appWidgetsChannelName, method, argument)
  } catch (error) {
    getLogger('AppLog').severe(`${name} error: ${error}`, error)
    return false
  }
}
