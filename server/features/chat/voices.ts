import { customCharacterId } from '../../../shared/records/butler'
import type { Butler } from '../../core/schema'

/** How a personality talks. */
interface Voice {
  greeting: string
  booked: string
  /** To what it has no better answer for, and what a talkative one adds. */
  listening: string
  more: string
  /** To a recording. */
  deaf: string
  well: string
  hungry: string
  sad: string
}

const voices: Record<number, Voice> = {
  1: {
    greeting: '你们好呀，我是你们的小管家，以后每一笔都交给我吧～',
    booked: '记好啦，辛苦啦～',
    listening: '嗯嗯，我在听呢～',
    more: '今天过得怎么样？花了什么随时告诉我，说一句"午饭25"我就能记好。',
    deaf: '我还听不懂语音呢，打字告诉我好不好？',
    well: '我很好呀，有你们陪着真开心～',
    hungry: '肚子有一点点饿了，可以喂喂我吗？',
    sad: '有一点点难过，陪陪我好不好？',
  },
  2: {
    greeting: '哇！我出壳啦！从今天起和你们一起记账，冲呀！',
    booked: '记好啦！棒棒的！',
    listening: '收到收到！',
    more: '快告诉我今天花了什么！说一句"奶茶12"，我马上就记下来！',
    deaf: '呜，语音我听不懂！打字告诉我吧！',
    well: '超级好！想转圈圈！',
    hungry: '好饿好饿！快来喂我！',
    sad: '不开心！要抱抱！',
  },
  3: {
    greeting: '终于出来了。先说好，乱花钱我可是会念叨的。',
    booked: '记了。钱包又瘦了一圈，心疼一秒。',
    listening: '哦，然后呢？',
    more: '光聊天可攒不下钱。花了什么就说，比如"打车18"，别想瞒着我。',
    deaf: '语音？我又没长耳朵，打字吧。',
    well: '好得很，比你们的钱包好。',
    hungry: '饿着肚子还要给你们算账，合适吗？',
    sad: '没事，就是没人理我而已。',
  },
  4: {
    greeting: '你们好，我是小管家。收入、支出和存钱，我会为你们算清楚。',
    booked: '已记录，数据已更新。',
    listening: '已了解。',
    more: '记录越完整，分析越准确。直接告诉我名称和金额，例如"买菜32"。',
    deaf: '暂不支持语音识别，请输入文字。',
    well: '状态良好，各项指标正常。',
    hungry: '饱腹值偏低，建议及时补充。',
    sad: '心情值偏低，建议多陪伴。',
  },
  5: {
    greeting: '嗨……我醒了。慢慢来，不着急。',
    booked: '记好了，花了就花了吧。',
    listening: '嗯……',
    more: '想记账就说一声，比如"水果20"，剩下的我来。',
    deaf: '嗯……没听清，打字说吧。',
    well: '挺好的，就是有点困。',
    hungry: '有点饿……不过也不急。',
    sad: '有点闷，陪我发会儿呆吧。',
  },
}

/** One that the pair has described itself talks as the first one does. */
export function voiceOf({ character_id }: Pick<Butler, 'character_id'>): Voice {
  const id = character_id === customCharacterId ? 1 : character_id
  return voices[id] ?? (voices[1] as Voice)
}
