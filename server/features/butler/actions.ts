import { TMMessageBodyType } from '../../../shared/records/message'
import type { LiveMessage } from '../../core/LiveMessages'
import type { MeterName } from './rules'

interface Step {
  identifier: string
  loop?: boolean
  /** seconds */
  duration?: number
}
const anHour = 3600

const action = (shape: string, action_message: string, priority: number, ...animation: Step[]) => ({
  shape,
  action_message,
  priority,
  animation,
})

/** What a figure goes back to. The breathing egg never reports an end, so that only a priority gets past it. */
const standby = (shape: string, words: string, identifier: string) =>
  action(shape, words, Number(shape === 'egg'), { identifier, loop: true, duration: anHour })

export const eggStandby = (isReady: boolean) =>
  standby('egg', isReady ? '敲一敲，我就出来啦～' : '破壳后我就可以陪你们记账啦～', 'egg-huxi')

export function bearStandby(isLow: Record<MeterName, boolean>) {
  if (isLow.satiety) return standby('bear', '肚子咕咕叫，有没有好吃的呀？', 'd-hungry-chixu')
  if (isLow.mood) return standby('bear', '有点难过，可以陪陪我吗？', 'b-unhappy-emo-chixu')
  return standby('bear', '今天也要好好记账哦～', 'daiji')
}

export const eggCracks: LiveMessage = {
  type: TMMessageBodyType.butlerBubble,
  more: { list: [action('egg', '', 1, { identifier: 'egg-poke' })], from_break: true },
}

const thanks = {
  mood: action('bear', '好开心！最喜欢你们啦～', 1, { identifier: 'a-happy-tiao' }),
  satiety: action(
    'bear',
    '真好吃！谢谢你们～',
    1,
    { identifier: 'gift-food-ck' },
    { identifier: 'food-finnish' },
  ),
}

/** The app shows a tenth of the gain. */
export const meterRises = (meter: MeterName, gain: number): LiveMessage => ({
  type: TMMessageBodyType.butlerBubble,
  more: { list: [thanks[meter]], [meter]: Math.round(gain * 10) },
})
