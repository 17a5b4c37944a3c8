import { Clues } from '../../../core/learning/LinearModel'
import { lastSigns } from '../../../core/things'
import { roomOfNames, widthOf } from './width'
import { isThing, type Word, wordsIn } from './wordsIn'

export interface Phrase {
  text: string
  /** Of a sentence: 2 where it names a thing, 1 where it is no half of two others, 0 where it is. */
  soundness: number
  /** Those of where it begins and ends are shared with others. */
  clues: Clues[]
}

/** What stands farther behind names nothing. */
const mostSigns = 50
/** A phrase neither begins nor ends with one. */
const isGlue = /^(an?|and|at|for|from|in|my|of|on|the|to|with)$/
/** Of "加油和过路费", but "和府捞面" is a shop. */
const joins = /^[和与及跟加的了]$/
/** "三角梅被" of "三角梅被霜打了", and "吃饭买的" of "吃饭买的熟食" */
const leadsOn = /^([把被]|只.|随便|接着|赶紧|最后|特意|专门)$|.的$/
/** "三明治" of "买了个三明治" */
const counts = /^[个顿趟件份条杯盒袋包瓶次副双只片装款版型式]$|^了/
/** Half a sentence: "十月份的，房东" of "十月份的，房东涨了一百" */
const isHalfSaid = (phrase: string, next: string) => /[，。！？；]/.test(phrase) && /[\p{L}\p{N}]/u.test(next)
/** "NEW" of "NEW YORK" */
const isHalfCity = /^(new|hong|los|las|san|saint|st|kuala|duty|le|la|de|du|des|el|grand|royal)$/i
/** Between "AE" and "-1" or "Type" and "-C", where "Netflix-12月" has two parts, and within "TP-LINK", "Note 13" and "2.6-7.5". */
const isInModel = (text: string, place: number) =>
  /^[a-z] \d{1,2}(?!\S)/i.test(text.slice(place - 1)) ||
  (/[a-z] $/i.test(text.slice(0, place)) && /^\d{1,2}(?!\S)/.test(text.slice(place))) ||
  /\d[-~.+/]\d/.test(text.slice(place - 2, place + 1)) ||
  /\d[-~.+/]\d/.test(text.slice(place - 1, place + 2)) ||
  (/[a-z]-?$/i.test(text.slice(0, place)) &&
    (/^-?\d+(?![\d年月期])|^-[a-z](?![a-z])/i.test(text.slice(place)) ||
      /^[a-z]-[a-z]/i.test(text.slice(place - 2, place + 1))))
const opens = /[《(（「【]/
const closes = /[\p{L}\p{N})）》」]$|[a-z\d]\+$/iu
/** Half of what stands in brackets. */
const isHalfBracket = /[(（《「【][^)）》」】]*$|^[^(（《「【]*[)）》」】]/
const kindOf = (sign: string) =>
  /\d/.test(sign) ? 'digit' : /[a-z]/i.test(sign) ? 'letter' : /\p{L}/u.test(sign) ? 'word' : sign

function cluesOf(...all: string[]): Clues {
  const clues = new Clues()
  for (const clue of all) clues.add(clue)
  return clues
}

/** Many phrases share them. */
const shapes = new Map<string, Clues>()
function cluesOfShape(width: number, endsWithThing: boolean, isFirst: boolean, rest: string): Clues {
  const key = `${width} ${endsWithThing} ${isFirst} ${rest}`
  const clues =
    shapes.get(key) ??
    cluesOf(
      ...[`wide ${width}`, `wide ${width} ${endsWithThing}`],
      ...[`${endsWithThing} ${isFirst}`, `holds ${rest}`],
    )
  shapes.set(key, clues)
  return clues
}

/** How a text tells of a payment: "昨天买了双跑鞋", "安踏跑鞋男透气" or "人民路跑鞋店". */
function mannerOf(words: readonly Word[]): 'said' | 'sold' | 'named' {
  const kinds = words.map(({ kind }) => kind)
  // "来来超级市场"
  const said = new Set(words.filter(({ kind }) => kind === 'deed' || kind === 'link').map(({ text }) => text))
  if (said.size > 1) return 'said'
  return kinds.includes('maker') || kinds.includes('trait') ? 'sold' : 'named'
}

/** "鱼" of "龙舌鱼 现捞" is half a name. */
const isFoodBehind = (word: Word, last: Word | undefined) =>
  /^[鱼虾蟹贝螺鸡鸭肉菜瓜果]$/.test(word.text) && last?.kind === 'other' && /\p{Script=Han}$/u.test(last.text)

/** "Max钢化膜" of "15Pro Max钢化膜" */
const isOfModel = /^(pro|max|plus|ultra)$/i

const beginsPhrase = ({ from, text }: Word) =>
  opens.test(text) ||
  (/[\p{L}\p{N}]/u.test(text) &&
    !/^\d+(m?g|kg|m?l|[cm]?m|k?wh?|m?ah|v)$/i.test(text) &&
    !isGlue.test(text) &&
    !/^[把被]$/.test(text) &&
    !(from > 0 && (isOfModel.test(text) || joins.test(text) || counts.test(text))))

/** "州" of "楚雄州第一人民医院", and "店" of "新街口店高级大床房" */
const isTail = ({ text }: Word, last: Word | undefined) =>
  (last?.kind === 'place' && /^[省市州县区]$/.test(text)) ||
  (/^([馆厅院局站人湾]|(管理|服务|营销|客服|配送)?中心|管理处|研究[所院]|(专卖|专营|直营|连锁|体验|折扣|工厂|中心|广场|旗舰|[分总门])?店)$/.test(
    text,
  ) &&
    /\p{L}$/u.test(last?.text ?? ''))

/** "斤装" of "5斤装" */
const isMeasure = ({ kind }: Word, last: Word | undefined) =>
  (kind === 'trait' || kind === 'count') && /\d$/.test(last?.text ?? '')

const mends = /^(翻新|清洗|维修|安装|拆装|更换|清灰)$/

const isHan = (word: Word | undefined) => /^\p{Script=Han}/u.test(word?.text ?? '')

const endsPhrase = ({ kind, text }: Word, next: Word | undefined, before: string) =>
  closes.test(before + text) &&
  // "电动车" of "电动车挡风被"
  !(kind === 'stuff' && next?.kind === 'thing') &&
  // "沙发" of "沙发翻新"
  !(kind === 'stuff' && next && mends.test(next.text)) &&
  // "地铁" of "地铁二号线春熙路站店"
  !(/^(地铁|高铁|火车|轻轨|历年|大型|中型|小型|全国)$/.test(text) && isHan(next)) &&
  // "洗碗机" of "洗碗机专用洗碗块"
  next?.text !== '专用' &&
  // "修剪院子里" of "修剪院子里的树"
  !/^[了的]$/.test(next?.text ?? '') &&
  !(isHan(next) && /第[一二三四五六七八九十\d]+$/.test(before + text)) &&
  !isGlue.test(text) &&
  !joins.test(text) &&
  !(next && leadsOn.test(text)) &&
  !/^(第|救救|帮帮)$/.test(text) &&
  !isHalfCity.test(text)

/** All that a row has room for of a longer text, with what speaks for it as a name. */
export function phrasesIn(whole: string): Phrase[] {
  const text = whole.slice(0, mostSigns)
  const hasBrackets = opens.test(text)
  const words = wordsIn(text)
  const manner = mannerOf(words)
  const things = words.filter(isThing).map(({ to }) => to)
  const missed = words.map(({ text }) => cluesOf(`without ${text}`))
  const ends = words.map((word, place) => {
    const { to, kind } = word
    const [last, after] = [text.slice(Math.max(to - 3, 0), to), text.slice(to, to + 2)]
    const follows = kindOf(after[0] ?? '$')
    const next = words[place + 1]
    const lengths = `lengths ${word.text.length} ${next?.text.length ?? 0}`
    const kinds = `kind ${kind} before ${next?.kind ?? '$'}`
    const earlier = Math.min(things.filter((end) => end < to).length, 2)
    const later = Math.min(things.filter((end) => end > to).length, 3)
    const thing = `thing ${isThing(word)}`
    return cluesOf(
      ...[`kind ${kind}`, kinds, `${kinds} behind ${earlier}`],
      ...[`ends ${last}`, `ends ${last.slice(-2)}`, `ends ${last.slice(-1)}`],
      ...[`before ${follows}`, `before ${after}`, `before ${after.slice(0, 1)}`],
      ...[`${last.slice(-1)} before ${after.slice(0, 1)}`, lengths, `${lengths} ${thing}`],
      ...[thing, `${thing} before ${follows}`, `${thing} of ${later}`],
    )
  })
  return words.flatMap((word, first) => {
    if (
      !beginsPhrase(word) ||
      isInModel(text, word.from) ||
      isMeasure(word, words[first - 1]) ||
      isFoodBehind(word, words[first - 1]) ||
      isTail(word, words[first - 1])
    )
      return []
    const { from, kind } = word
    const last = text.slice(Math.max(from - 2, 0), from)
    const begin = cluesOf(
      ...[`begins ${text.slice(from, from + 1)}`, `begins ${text.slice(from, from + 2)}`],
      ...[`behind ${last}`, `behind ${last.slice(-1)}`, `behind ${kindOf(last.slice(-1) || '^')}`],
      ...[`from ${kind}`, `from ${kind} behind ${words[first - 1]?.kind ?? '^'}`, `from ${kind} ${manner}`],
      ...[`skips ${Math.min(first, 6)}`, `enters ${words[first - 1]?.text.length ?? 0} ${word.text.length}`],
      `${last.slice(-1)} then ${text.slice(from, from + 1)}`,
    )
    const before = [begin, ...missed.slice(0, first)]
    const isCut = isOneNameWith(words[first - 1], word)
    // "车给他加了两百油" of "蹭了志远的车给他加了两百油"
    const isOwned = manner === 'said' && words[first - 1]?.text === '的'
    const phrases: Phrase[] = []
    const room = roomOfNames()
    for (let place = first; place < words.length; place += 1) {
      const end = words[place] as Word
      const phrase = text.slice(from, end.to)
      const width = widthOf(phrase)
      if (width > room) break
      if (
        !endsPhrase(end, words[place + 1], text.slice(0, end.from)) ||
        (hasBrackets && isHalfBracket.test(phrase))
      )
        continue
      if (isHalfSaid(phrase, text.charAt(end.to)) || isInModel(text, end.to)) continue
      const held = words.slice(first, place + 1)
      if (held.every(saysHow) && !words.every(saysHow)) continue
      if (isOfAny.test(phrase)) continue
      const rest = `${goesOn(held)} ${held.some(isThing)} ${manner}`
      const next = words[place + 1]
      const isTorn =
        isCut ||
        (isOwned && held.some(({ text }) => text === '给')) ||
        isHalfWord(words[place - 1], end, next) ||
        (end.text.length < 2 && isOneNameWith(next, end))
          ? 1
          : 0
      phrases.push({
        text: phrase,
        soundness: (manner === 'said' ? soundnessOf(held, end.to === text.length) : soundest) - isTorn,
        clues: [
          ...before,
          ends[place] as Clues,
          cluesOfShape(Math.round(width), isThing(end), from === 0, rest),
        ],
      })
    }
    return phrases
  })
}

/** Of "射击俱乐部实弹体验10发" and "恐怖主题6人" */
const isOfAny = /^(体验|主题|单次|套餐|专场|平台|服务|课程|项目)$/

/** "浓香型 250g*2" */
const saysHow = ({ kind, text }: Word) =>
  ['trait', 'count', 'link'].includes(kind) || !/\p{Script=Han}|\p{L}{2}/u.test(text)

/** "羊蝎子他们很喜欢" */
const goesOn = (words: readonly Word[]) =>
  words
    .slice(words.findIndex(isThing))
    .some(({ kind, text }) => kind === 'deed' || (kind === 'link' && !joins.test(text))) &&
  words.some(isThing)

/** Whether the sign beside a word is one name with it: "梦" with "瑶" and "天悦" with "花园", but not "区" or "路". */
const isOneNameWith = (sign: Word | undefined, word: Word) =>
  sign?.kind === 'other' &&
  word.kind === 'other' &&
  /^\p{Script=Han} \p{Script=Han}{1,2}$/u.test(`${sign.text} ${word.text}`) &&
  !/[省市区县镇乡村路街巷旁桥里城州岛江店吨庙团畔处队集]/.test(sign.text)

/** "望" of "老乡鸡望江西路店": behind a seller, a sign that ends no name belongs to what follows. */
const isHalfWord = (last: Word | undefined, { kind, text }: Word, next: Word | undefined) =>
  (last?.kind === 'shop' || last?.kind === 'maker') &&
  kind === 'other' &&
  /^\p{Script=Han}$/u.test(text) &&
  isHan(next) &&
  !lastSigns.has(text)

const soundest = 2
function soundnessOf(words: readonly Word[], isLast: boolean): number {
  const [first, last] = [words[0]?.kind ?? '', words.at(-1)?.kind ?? '']
  const isSound =
    !goesOn(words) &&
    words.filter(({ kind }) => kind === 'deed').length < 2 &&
    (!['count', 'link'].includes(first) || /^[和跟给]$/.test(words[0]?.text ?? '')) &&
    (isLast || !['count', 'link', 'deed'].includes(last))
  return isSound ? (words.some(isThing) ? soundest : 1) : 0
}
