import { PanelSetting } from '../PanelSetting'

/** Each further count is one more event. */
export const endedProcesses = new PanelSetting('endedWebProcesses', 0)
export const loadErrors = new PanelSetting('webLoadErrors', 0)

export const wordCloudEnds = ['as drawn', 'without a picture', 'aborted', 'never'] as const
export const wordCloudEnd = new PanelSetting<(typeof wordCloudEnds)[number]>('wordCloudEnd', 'as drawn')
