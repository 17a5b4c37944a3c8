import { host } from './bridge'

export const appWidgetsChannelName = 'widget_channel'

/** The app's widgets on the phone's home screen draw themselves anew. */
export function updateAppWidgets(): void {
  void host.invoke(appWidgetsChannelName, 'updateWidget').catch(() => {})
}
