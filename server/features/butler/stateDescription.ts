import type { ButlerStateDescription } from '../../../shared/records/butler'
import type { ButlerSettings } from '../../core/settingsFile/butlerSettings'

/** The online parameter that explains the two meters, by three pictures each. */
export function stateDescription(
  { meters, tasks }: ButlerSettings,
  origin: string,
): { ai_butler_state_desc: ButlerStateDescription } {
  const pages = (meter: string, texts: string[]) =>
    texts.map((desc, index) => ({ url: `${origin}/icons/butler/${meter}-${index + 1}.svg`, desc }))
  const care = `看一个视频+${tasks.videoPoints}，记${tasks.bills}笔账+${tasks.billsPoints}，每天都可以做`
  return {
    ai_butler_state_desc: {
      mood: pages('mood', [
        `心情值到了${meters.high}，小管家开心得转圈圈`,
        `心情值每小时减少${meters.sinkPerHour}，低于${meters.low}时小管家会难过`,
        `点击“哄开心”陪TA玩：${care}`,
      ]),
      satiety: pages('satiety', [
        `饱腹值到了${meters.high}，小管家吃得饱饱的`,
        `饱腹值每小时减少${meters.sinkPerHour}，低于${meters.low}时小管家会饿肚子`,
        `点击“去喂食”给TA好吃的：${care}`,
      ]),
    },
  }
}
