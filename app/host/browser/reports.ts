import type { JsonObject } from '../../../shared/json'
import type { ReportKind } from '../../../shared/reportKinds'
import { plainText } from '../../../shared/textForm'
import { getStoreValue, StoreBox, setStoreValue } from '../../core/StoreBox'
import type { ChannelMethods } from '../bridge'
import { deviceId } from '../device'
import { PanelSetting } from '../PanelSetting'
import { reportQueue } from './ReportQueue'

const mostShown = 30
/** For the panel: the last reports, a line each, newest first. */
export const lastReports = new PanelSetting<string>('lastReports', '')

function report(kind: ReportKind, content: JsonObject, line: string): void {
  reportQueue().add(kind, content)
  const lines = [line.replaceAll('\n', ' '), ...lastReports.value.split('\n')]
  lastReports.value = lines.slice(0, mostShown).join('\n')
}

interface SentEvent extends JsonObject {
  ev: string
  arg: JsonObject
  user_id: string
}

const reportEvent = (kind: 'event' | 'track') => (event: SentEvent) => {
  const { ev, arg, user_id } = event
  report(kind, event, `Event: {name: ${ev}, params: ${plainText(arg)}, uid: ${user_id}}`)
}

/** Events, and what is known of the person. */
export const analysisChannel: ChannelMethods = {
  /** What an earlier run couldn't send goes out now. */
  'analysis:init': () => reportQueue().sendSoon(),
  'analysis:event': reportEvent('event'),
  'analysis:track': reportEvent('track'),
  /** One for each call: they would drive all others out of the panel. */
  'analysis:trackT': (event: JsonObject) => reportQueue().add('trackT', event),
  'analysis:userSet': (properties: { arg: JsonObject; user_id: string }) =>
    report(
      'userSet',
      properties,
      `UserSet: {uid: ${properties.user_id}, args: ${plainText(properties.arg)}}`,
    ),
  'analysis:distinctID_get': deviceId,
}

/** Kept, because a person signs in once and starts the app often. */
const phone = new StoreBox('host.phone')

export const crashChannel: ChannelMethods = {
  'bugly:init': () => {},
  'bugly:setUserId': ({ userId }: { userId: string }) => setStoreValue(userId, 'crashUser', phone),
  'bugly:submitFlutterException': (crash: JsonObject) =>
    report(
      'crash',
      { ...crash, user_id: getStoreValue('', 'crashUser', phone) },
      `Crash: ${crash.crash_message}`,
    ),
}

export const errorChannel: ChannelMethods = {
  reportError: (error: JsonObject) => report('error', error, `Error: ${error.error_msg}`),
}
