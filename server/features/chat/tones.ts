import { customCharacterId } from '../../../shared/records/butler'
import type { Butler } from '../../core/schema'

/** What somebody writes who wants nothing booked. */
export type Mood = 'hello' | 'thanks' | 'sad' | 'glad' | 'who' | 'joke' | 'night'

/** How a personality talks. */
export interface Tone {
  greeting: string
  booked: string
  /** Of "¤" no bill came. */
  unread: string
  /** The card of a bill follows that somebody wants to change or delete, or there is none. */
  meant: string
  notMeant: string
  /** To what it has no better answer for, and what a talkative one adds. */
  listening: string[]
  more: string
  /** "{你}" is whoever has written, "{我}" the butler. */
  talk: Record<Mood, string[]>
  /** To a recording. */
  deaf: string
  well: string
  hungry: string
  sad: string
}

const tones: Record<number, Tone> = {
  1: {
    greeting: '你们好呀，我是你们的小管家，以后每一笔都交给我吧～',
    booked: '记好啦，辛苦啦～',
    unread: '这里的¤我没敢记，怕记错啦～要记账就带上"元"，比如"午饭25元"。',
    meant: '是这一笔吗？点卡片下面的铅笔就能改，点垃圾桶就能删～',
    notMeant: '我没找到你说的那一笔呢，去账单里看看好不好？',
    listening: ['嗯嗯，我在听呢～', '我都记在心里啦～', '慢慢说，我陪着你们呢～'],
    more: '今天过得怎么样？花了什么随时告诉我，说一句"午饭25"我就能记好。',
    talk: {
      hello: ['{你}你好呀，今天也要开心哦～', '{你}来啦，我正想你们呢～', '在呢在呢，{我}一直都在～'],
      thanks: ['不客气呀，能帮上你们我最开心啦～', '{你}这么说，我脸都红啦～'],
      sad: ['抱抱{你}，难过的时候我陪着你～', '辛苦啦，今天早点休息好不好？', '会好起来的，先吃点喜欢的吧～'],
      glad: ['{你}开心，我也跟着开心～', '真好呀，这样的日子要记下来～'],
      who: ['我是{我}，你们俩的小管家，记账、算账、陪聊天都可以～', '我是{我}呀，住在你们口袋里的小熊～'],
      joke: ['钱包为什么总喊冷？因为里面空空的呀～', '小猪存钱罐最怕什么？怕你们说"就取一次"～'],
      night: ['晚安{你}，做个好梦～', '晚安呀，今天的账我都收好啦～'],
    },
    deaf: '我还听不懂语音呢，打字告诉我好不好？',
    well: '我很好呀，有你们陪着真开心～',
    hungry: '肚子有一点点饿了，可以喂喂我吗？',
    sad: '有一点点难过，陪陪我好不好？',
  },
  2: {
    greeting: '哇！我出壳啦！从今天起和你们一起记账，冲呀！',
    booked: '记好啦！棒棒的！',
    unread: '等等！¤我没记上！带上"元"我就懂啦："奶茶12元"！',
    meant: '找到啦！点铅笔改，点垃圾桶删！',
    notMeant: '咦？没找到这一笔！去账单里翻翻看！',
    listening: ['哇，然后呢！', '嗯嗯嗯！我在听！', '真的吗！快说快说！'],
    more: '快告诉我今天花了什么！说一句"奶茶12"，我马上就记下来！',
    talk: {
      hello: ['{你}！你来啦！冲呀！', '嗨嗨嗨！{我}在这里！', '你好你好！今天也元气满满！'],
      thanks: ['不用谢！包在我身上！', '嘿嘿！被夸啦！'],
      sad: ['不许难过！{你}最棒！', '抱紧紧！坏心情飞走！', '来！跟我一起深呼吸！'],
      glad: ['耶！太棒啦！', '好耶！我要转圈圈！'],
      who: ['我是{我}！你们的超级小管家！', '{我}！记账第一名！'],
      joke: ['为什么硬币不怕高？因为它会"滚"下来！哈哈！', '什么钱最好花？零花钱！哈哈哈！'],
      night: ['晚安{你}！明天继续冲！', '好梦！我也去打呼噜啦！'],
    },
    deaf: '呜，语音我听不懂！打字告诉我吧！',
    well: '超级好！想转圈圈！',
    hungry: '好饿好饿！快来喂我！',
    sad: '不开心！要抱抱！',
  },
  3: {
    greeting: '终于出来了。先说好，乱花钱我可是会念叨的。',
    booked: '记了。钱包又瘦了一圈，心疼一秒。',
    unread: '¤这笔我可没记，别回头赖我。把"元"带上："打车18元"。',
    meant: '是不是这笔？铅笔改，垃圾桶删，自己动手。',
    notMeant: '没这笔。是不是做梦花的？去账单里找找吧。',
    listening: ['哦，然后呢？', '行吧，听着呢。', '说完了？没花钱就好。'],
    more: '光聊天可攒不下钱。花了什么就说，比如"打车18"，别想瞒着我。',
    talk: {
      hello: ['哟，{你}还记得我啊。', '在。没事别乱花钱。', '来了？先把今天的账报一下。'],
      thanks: ['谢什么，少花点就是谢我。', '嘴倒是挺甜。'],
      sad: ['谁惹{你}了？记我账上。', '难过可以，别用购物治。', '行了行了，肩膀借你靠一下。'],
      glad: ['看把你乐的，别一高兴就下单。', '难得，{你}今天不哭穷。'],
      who: ['{我}，专治乱花钱。', '我是{我}，你们钱包的家属。'],
      joke: ['你们的存款就是个笑话，我都不忍心讲。', '有人说钱不是万能的，那是还没看到账单。'],
      night: ['晚安。别半夜起来下单。', '睡吧，睡着了最省钱。'],
    },
    deaf: '语音？我又没长耳朵，打字吧。',
    well: '好得很，比你们的钱包好。',
    hungry: '饿着肚子还要给你们算账，合适吗？',
    sad: '没事，就是没人理我而已。',
  },
  4: {
    greeting: '你们好，我是小管家。收入、支出和存钱，我会为你们算清楚。',
    booked: '已记录，数据已更新。',
    unread: '¤未记录：无法确定是否为账单。请按"买菜32元"的格式输入。',
    meant: '已找到对应账单。铅笔为修改，垃圾桶为删除。',
    notMeant: '未找到对应账单，请到账单列表中确认。',
    listening: ['已了解。', '信息已收到。', '明白，请继续。'],
    more: '记录越完整，分析越准确。直接告诉我名称和金额，例如"买菜32"。',
    talk: {
      hello: ['{你}，你好。{我}在线。', '你好，随时可以开始记账。'],
      thanks: ['不客气，这是我的职责。', '收到感谢，继续为你们服务。'],
      sad: ['{你}，建议休息片刻，情绪波动时不宜消费。', '已了解。需要时我一直在线。'],
      glad: ['很好，积极情绪有助于长期坚持。', '恭喜{你}。'],
      who: ['我是{我}，负责记录、统计与提醒。', '{我}，你们的财务小管家。'],
      joke: ['统计显示，九成的"最后一杯奶茶"都不是最后一杯。', '预算的平均寿命是十二天。以上是笑话。'],
      night: ['晚安，{你}。', '晚安，祝你睡眠充足。'],
    },
    deaf: '暂不支持语音识别，请输入文字。',
    well: '状态良好，各项指标正常。',
    hungry: '饱腹值偏低，建议及时补充。',
    sad: '心情值偏低，建议多陪伴。',
  },
  5: {
    greeting: '嗨……我醒了。慢慢来，不着急。',
    booked: '记好了，花了就花了吧。',
    unread: '¤……我没记。带上"元"再说一次，比如"水果20元"。',
    meant: '是这笔吧……铅笔能改，垃圾桶能删。',
    notMeant: '没找到呢……去账单里看看吧。',
    listening: ['嗯……', '听着呢……', '这样啊……'],
    more: '想记账就说一声，比如"水果20"，剩下的我来。',
    talk: {
      hello: ['嗨，{你}……坐会儿吧。', '在呢……刚睡醒。'],
      thanks: ['没事儿……', '不用谢，顺手的事……'],
      sad: ['没关系，{你}慢慢来……', '那就先什么都不做吧……', '睡一觉会好一点……'],
      glad: ['真好……', '嗯，今天的风也不错……'],
      who: ['我是{我}……一只懒懒的熊。', '{我}……管账的，也管发呆。'],
      joke: ['钱去哪了？去散步了，不急……', '存钱最好的办法是……睡着了就不花了。'],
      night: ['晚安……我早就困了……', '一起睡吧，{你}……'],
    },
    deaf: '嗯……没听清，打字说吧。',
    well: '挺好的，就是有点困。',
    hungry: '有点饿……不过也不急。',
    sad: '有点闷，陪我发会儿呆吧。',
  },
}

/** One that the pair has described itself talks as the first one does. */
export function toneOf({ character_id }: Pick<Butler, 'character_id'>): Tone {
  const id = character_id === customCharacterId ? 1 : character_id
  return tones[id] ?? (tones[1] as Tone)
}
