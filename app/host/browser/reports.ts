import type { JsonObject } from '../../../shared/json'
import { getStoreValue, StoreBox, setStoreValue } from '../../core/StoreBox'
import { deviceInfoBox } from '../../core/stores'
import type { ChannelMethods } from '../bridge'
import type { PanelConnection } from '../panelChannel'
import { reportQueue } from './ReportQueue'

interface SentEvent extends JsonObject {
  ev: string
  arg: JsonObject
  user_id: string
}

/** Events and what is known of the person: kept until the server has them, and shown in the panel. */
export function analysisChannel(panel: PanelConnection): ChannelMethods {
  const show = (message: string) => panel.tell({ time: Date.now(), tag: 'analytics', message, level: 800 })
  const keepEvent = (kind: 'event' | 'track') => (event: SentEvent) => {
    reportQueue().add(kind, event)
    show(`Event: {name: ${event.ev}, params: ${JSON.stringify(event.arg)}, uid: ${event.user_id}}`)
  }
  return {
    /** What an earlier run couldn't send goes out now. */
    'analysis:init': () => reportQueue().sendSoon(),
    'analysis:event': keepEvent('event'),
    'analysis:track': keepEvent('track'),
    'analysis:userSet'(properties: { arg: JsonObject; user_id: string }) {
      reportQueue().add('userSet', properties)
      show(`UserSet: {uid: ${properties.user_id}, args: ${JSON.stringify(properties.arg)}}`)
    },
    'analysis:distinctID_get': () => getStoreValue('', 'deviceid', deviceInfoBox()),
  }
}

/** Kept, because a person signs in once and starts the app often. */
const phone = new StoreBox('host.phone')

export const crashChannel: ChannelMethods = {
  'bugly:init': () => {},
  'bugly:setUserId': ({ userId }: { userId: string }) => setStoreValue(userId, 'crashUser', phone),
  'bugly:submitFlutterException': (crash: JsonObject) =>
    reportQueue().add('crash', { ...crash, user_id: getStoreValue('', 'crashUser', phone) }),
}

export const errorChannel: ChannelMethods = {
  reportError: (error: JsonObject) => reportQueue().add('error', error),
}
