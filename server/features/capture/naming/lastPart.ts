import { fits } from './width'
import { type Word, wordsIn } from './wordsIn'

/* Places, offices and schools say at their end what they are: a name that has no room loses where that is. */

/** Where at a place it is: "地下停车场", "(南向)", "T2航站楼" */
const spot = new RegExp(
  `(${[
    '[(（][^()（）]*[)）]',
    '(地[下上面]|露天|室[内外]|路[边侧]|公共|内部|临时|立体|智能|收费|对外|社会)*(停车[场库楼位]|车库)',
    '地[下上面]|[负一二三四五六七八九十\\d]+[层楼]|[东南西北]{1,2}[门侧区]|[正后侧大]门|\\d+号?门|[A-Z\\d]+[区栋座口门]|[BPTF]\\d(航站楼)?|航站楼',
    '(?<=院)((门诊|急诊|住院)[部楼]?|[^院]{1,3}院区)|[进出入]站?口|[一二三四五六\\d]+期',
    '(?<=[学校园]|中心)\\S{2,4}(分校|校区)',
    '(?<=银行)\\S{1,12}([分支]行|营业[部室厅]|分理处)|(?<=\\S{3})(游客|旅游)(服务|接待)?中心',
  ].join('|')})$`,
)
export function withoutSpot(place: string): string {
  const rest = place.replace(spot, '').replace(/[-－—\s]+$/, '')
  return rest === place || rest.length < 3 ? place : withoutSpot(rest)
}

/** "区" of "武昌区" and "地下" begin no name, nor does what any office or group has in its own. */
const isInside =
  /^([省市州盟县区旗镇乡街路村港馆院站局]|[东南西北中][路街巷]|新?城?区|街道|自治[州县区]|[与和及的]|集团|教育|管理局?|服务|发展|中心|地[下上]|附属|公共|[A-Z]|[一二三四五六\d]+[层楼号期]?|[^\p{L}\d]+)$/u
/** "高速", "酒店" and "景区" stand behind the name of one. */
const isOfAny = /^(?!社区)(高速|购物中心|.{1,2}[区场园店馆院学校])$/
/** A name may begin behind them. */
const endsPlace = /^(.*[区县旗镇乡街路站]|(..+)?[省市州盟])$|集团$/
const city = /^\p{Script=Han}{2,3}市(?![场民政立])(?=\p{Script=Han}{4})/u

/** "信丰服务区" of "大广高速信丰服务区": the longest end that has room and tears no word. */
export function lastPart(whole: string, hasRoom = fits): string {
  const text = whole.replace(city, '')
  if (hasRoom(text)) return text
  const words = wordsIn(text)
  const isSingle = (word: Word | undefined) => word?.text.length === 1 && !isInside.test(word.text)
  // "凤岭北" of "星星充电-凤岭北", and "五象大道"
  const isBehindDash = ({ from }: Word) => /[-－—:：·]$/.test(text.slice(0, from))
  const starts = words.filter(
    (word) =>
      hasRoom(text.slice(word.from)) &&
      (!isInside.test(word.text) || (isBehindDash(word) && /^[一二三四五六]$/.test(word.text))),
  )
  // "吴圩" and "虎石台" are in no dictionary, and "人" of "残疾人" begins no name.
  const sound = starts.filter((word) => {
    const place = words.indexOf(word)
    const [before, next] = [words[place - 1], words[place + 1]]
    if (isBehindDash(word)) return true
    return isSingle(word)
      ? !isSingle(before) && (isSingle(next) || endsPlace.test(before?.text ?? ''))
      : !['other', 'place'].includes(word.kind) || !isSingle(before)
  })
  // "农业路" of "一键加油-农业路"
  const behindSign = sound.find(({ from }) => /[^\p{L}\d]$/u.test(text.slice(0, from)))
  const first =
    behindSign ??
    sound.find(({ text }) => !isOfAny.test(text)) ??
    sound[0] ??
    starts.find((w) => !isSingle(w))
  return first ? text.slice(first.from) : ''
}

const isOffice =
  /^\p{Script=Han}+((?<!供电)局|处|(?<![诊分])所|(?<!工会)委员会|基金会|[协学总]会|联合会|教育集团|分校|校区|(管理|服务|登记|发展|考试|活动|结算|指导|防治)中心|法院|检察院|[支大]队)$/u
/** These are known without their office: "中国福利彩票", "普陀山风景名胜区" */
const isKnownWithout = /(彩票|区|公园)(发行)?(管理(中心|委员会|局|处|所)|管委会)$/

/** "国家税务总局" of "国家税务总局烟台市税务局", and "游客服务中心" of "青岛啤酒博物馆游客服务中心" */
const ofHouse =
  /^国家\p{Script=Han}{2,4}总局(?=\p{Script=Han}{2,}局$)|(?<=\S{2}物业)\p{Script=Han}{2,}$|(?<=[学校园]|中心)(?!附属)\p{Script=Han}{0,4}(分校|校区)$|(?<=[学校园])教育集团$|(?<=\S{4})(游客|读者|旅游|后勤|客户|饮食)(管理|服务|接待)+中心$/u
/** "中国石化" and "中国邮政" are known without their stations and offices. */
const isOfChain = (text: string) => wordsIn(text).some(({ kind }) => kind === 'shop')

/** "残疾人福利基金会" of "湖北省残疾人福利基金会" */
export function officeIn(text: string): string {
  if (!isOffice.test(text) || isKnownWithout.test(text) || isOfChain(text)) return ''
  const house = text.replace(ofHouse, '')
  return fits(house) ? house : lastPart(text)
}

const service =
  /(?:(?:电动车?|电瓶车|新能源|汽车|公共|专用|智能|超级|快速|直流|交流|光储充)*((?:[超快慢]充|充电|换电)[站桩点柜])|(停车[场库楼位]|洗车[店场行点]|加[油气]站|收费站|服务区|营业厅|体检中心))$/
const ofChain = /加油站|营业厅|体检中心/

/** "信丰服务区充电站" of "大广高速信丰服务区(南向)充电站": the last word tells what was paid for there. */
export function servedAt(text: string): string {
  const [whole = '', charged, other] = service.exec(text) ?? []
  const what = charged ?? other ?? ''
  if (!what || (ofChain.test(what) && isOfChain(text))) return ''
  const place = text.slice(0, -whole.length)
  const hasRoom = (some: string) => fits(some + what)
  const brief = [place, withoutSpot(place)].find(hasRoom) ?? lastPart(withoutSpot(place), hasRoom)
  return brief + what
}
