import { AppWidgetType } from '../../../../shared/records/widget'
import { appWidgetsChannelName } from '../../appWidgets'
import { type ChannelMethods, host } from '../../bridge'
import { openHostPage } from '../hostPage'
import {
  askedFor,
  bookChanges,
  fillWidget,
  placedWidgets,
  placeWidget,
  takesWidgets,
  takeWidgetAway,
} from './placedWidgets'

/** What the app asks of its widgets. */
export const appWidgetsChannel: ChannelMethods = {
  updateWidget: () => bookChanges.notify(),
  isAppWidgetAdded: () => placedWidgets().length > 0,
  addWidget(wanted: { id: number; size: string }) {
    void placeIfWanted(wanted).then((isPlaced) =>
      host.call(appWidgetsChannelName, 'addWidgetResult', isPlaced),
    )
    return takesWidgets.value
  },
  async onComponentSelect({ id }: { id: number }) {
    const widgetId = askedFor.value
    if (!widgetId) return
    if (id === -1) {
      askedFor.value = ''
      const isEmpty = placedWidgets().some((widget) => widget.widgetId === widgetId && widget.id === 0)
      if (isEmpty) takeWidgetAway(widgetId)
      return
    }
    fillWidget(widgetId, id)
    await openHomeScreen()
  },
  onUpdateWidgetTemplate: ({ id, widgetId }: { id: number; widgetId: string }) => fillWidget(widgetId, id),
}

/** As the phone does before an app may put something there. */
async function placeIfWanted({ id, size }: { id: number; size: string }): Promise<boolean> {
  if (!takesWidgets.value) return false
  const type = AppWidgetType.members.find((one) => one.size === size) ?? AppWidgetType.mid
  const { PlaceWidgetPage } = await import('./PlaceWidgetPage')
  const before = placedWidgets().length
  const place = () => void placeWidget(type.family, id)
  await openHostPage(<PlaceWidgetPage type={type} id={id} place={place} />)
  return placedWidgets().length > before
}

export async function openHomeScreen(): Promise<void> {
  const { HomeScreenPage } = await import('./HomeScreenPage')
  void openHostPage(<HomeScreenPage />)
}
