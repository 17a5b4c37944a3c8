import type { ChannelMethods } from '../bridge'
import { PanelSetting } from '../PanelSetting'

export const contentCheckAnswer = new PanelSetting<string>('contentCheckAnswer', 'score')
/** 0 to 100; the higher, the less a picture may be shown. */
export const contentScore = new PanelSetting<string>('contentScore', '0')

/** Plays the service that judges uploaded pictures. */
export const contentCheckChannel: ChannelMethods = {
  'upload:start_check': () => {
    if (contentCheckAnswer.value === 'error') throw new Error('the content check failed')
    if (contentCheckAnswer.value === 'no map') return 'busy'
    return contentCheckAnswer.value === 'no score' ? {} : { score: Number(contentScore.value), result: 'ok' }
  },
}
