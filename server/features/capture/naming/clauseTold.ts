import { isRemark } from './remarks'
import { joins } from './Title'
import { fits } from './width'
import { areParts } from './words'
import { isBought, isThing, mainThing, type Word, wordsIn } from './wordsIn'

/** "给猫买罐头顺便买了逗猫棒" has two clauses as well, and "1,200" has none. */
const between =
  /(?<!\d),|,(?!\d)|[，。！？?；;]|(?<=[了啦吧吗的])!+|(?<=^\S+(?:了|没\S{2,3})) |(?<=\S{3}(?<![我你他她它]))(?=[我你他她它]?(?:顺[便手]|只[好能]|(?<![查检验试年季树株苗])结果|最后[我还]|(?<=帮\S{2,8})请[他她]|还[没剩]|没[看用穿告]|公司[先让能会]|终于(?!\S*的\S)|重新[买换订做配]|拿去|又[去再]?买)\S{2})|(?<=\S{2}了)(?=[找请叫换赔带](?!我|\S*的\S)\S)|(?<=\S{2}[坏断裂破堵碎漏空]了)(?=(?![一两几半])\p{Script=Han}{4})(?!\S*的\S)|(?<=\S的时候|了(?=才))(?=\S{4})|(?<=^把\S{3,7})(?=换了(?!一遍))|(?<=\S{4})(?=师傅上门|因为\S{3})|(?<=到[一二三四五六七八九十\d]{1,2}点半?)(?=(?![半钟多的左才还])\S{4})|(?<=^\S{2})(?=顺[便手]\S{3})/u

/** Nobody has paid for what they only thought of or were given, nor for what somebody says of it. */
const isAside = new RegExp(
  [
    '[没不别]\\S?[买花收付交做吃喝]|什么都[没不]|买错|本来|原本|以为|打算|差点|不是|时候$',
    '想[买吃喝要换做]|(?<!小)说(?!要|\\S*的\\S|\\S*[换买缺交])|太(?![阳太平原极])(?!\\S*[请找])|免费|另算|下次|[多少]\\S?[给收付了](?!的)|帮[忙我]|管\\S{0,3}饭',
    '^因为|^还你|^.{1,2}了[一两二三四五几好\\d]+[次下遍趟回]$|^跑了(?!\\S*买[^回])|换了?工作|补上了$|^没办法|^才|^只[好能][认算忍等]|^算了|(.)了\\1$|[我他她们]带$|请我|^(让我)?别|^每[人户家]|借\\S+家的$|^[退修]不了|(快乐|开心|健康|顺利)$|^[^给我买凑]+送(?!的|去)|[^我]请[吃喝客饭]|买[了的]?单$|^加上|AA了$|[打坐赶]不[到上]|^终于|(牌子|色号|口味|颜色|一码|贵|便宜)$|顺便看|^排\\S{0,5}队$|^当\\S*教训$|寄来|[考试赛队]加油$',
  ].join('|'),
  'u',
)
const measures = '[个只双把台张块条件套副对盆棵株根支瓶包袋箱盒罐桶份杯板本斤卷筒片头辆顶床盏颗粒枚朵团节口]'
const number = '[一两二三四五六七八九十百千几半\\d]*'
/** "两百" and "五块" */
const amount = '[一两二三四五六七八九十几百千万半多\\d]+[块元]?钱?$'
/** "回了一箱牛奶", but "堵了三个小时" */
const isPaid = new RegExp(
  [
    `(?<![丢掉断碎坏破泡])了(?!\\S*[十百千\\d]块|[个道]\\S{0,2}[洞口坑印]$)${number}(${measures}|[点顿碗场])(?!小时|月|多?钟|星期)\\S`,
    `[买换修付交请做点叫吃喝捐剪洗配订租报办充添囤雇割住坐]了(?!${amount})\\S|[买吃喝订包住交充办]的\\S|买(?!家|错|的$)|[换叫发寄]个\\S`,
    `[请找雇叫](人|师傅)(?!\\S?了?$)|师傅上门|请\\S+[来吃喝看]|(^|[先再又得])[换修交付租加](?!不|\\S*的|\\S*?${amount})\\S|^卖(?!\\S{1,4}的)\\S|送去\\S?[修洗]`,
  ].join('|'),
  'u',
)
/** Why or when something was paid. */
const isContext =
  /^(周末|出差|生日|终于|没办法|\S{0,3}忘记?了)$|^\S{0,6}(发工资了|迟到了|[累饿困热冷]了|第一天|临时决定|想要|闹着要|[下刮]\S?[雨雪风]天?)$/
/** "学校体检说近视去配的眼镜" */
const isPaidAtEnd = /[买吃喝配订做送交换叫请囤租带](的|了[一两个条双件份张])(?!\S*[了的]|[单贵]$)\S{1,6}$/u
/** "付了尾款" and "门票加午饭" tell neither of what nor where. */
const isOfAny = /^(先?[付交点]了?)?([门车船机]票|尾款|[定订押]金|外卖|手续费|报名费|打车)(加\S+|\S{0,2})$/u
/** "带他们下馆子" */
const isOuting = /^(?!.*[买租订])\S{0,2}[带留陪]\S+[去吃喝看玩下]([^了]|了[趟场顿])/u
/** It says no more than the category does. */
const isPresent = /[包转随封凑][了的]\S{0,3}(红包|礼金|份子|[百千]|\d)|摆酒/u

/** "换了个不锈钢的", "重新买了一双" and "就买了" leave out what has been named before. */
const leavesOut = new RegExp(
  `^(.*?)((?:[买换配订囤挑选添做点抓补拉租种印]|拍(?!片))了?${number}${measures}|[买换]了|去买的?(?=$)|[换买配](?=新的$))(?:(\\S{1,5})的)?(?:先?\\S着|赔\\S+)?$`,
  'u',
)
/** "一把二十五的" and "一个一样的" */
const tellsNothing = /^([一二三四五六七八九十百\d]+块?|一样|这样|同样|同款|差不多|便宜|贵)$/

/** "跑鞋" of "跑鞋开胶了", but of "手推车轮子坏了" it may be either. */
function thingOf(clause: string): string {
  const words = wordsIn(clause.replace(/(?<=手机|电脑|平板)(内存|空间|系统)/, ''))
  const main = mainThing(words)
  const next = main && words[words.indexOf(main) + 1]
  if (next && (isBought(next) || /^[\w里]/.test(next.text))) return ''
  return main && isBought(main) ? main.text : (/箱子|[伞笔]|(?<=的)包|(?<=带)水/.exec(clause)?.[0] ?? '')
}

/** "带我去换了个新手机" of "儿子说我那个手机太卡，带我去换了个新的". Nothing where that isn't known. */
function completed(clause: string, before: readonly string[]): string {
  const [, start = '', deed = '', how = ''] = leavesOut.exec(clause) ?? []
  if (!deed || thingOf(start)) return clause
  const thing = isAside.test(clause) ? '' : (before.map(thingOf).findLast(Boolean) ?? '')
  // Who changes "一块" of a "手机" has no new one.
  if (!thing || thing === '机器' || (deed.endsWith('块') && /[机脑车灯器]$/.test(thing))) return ''
  const sort = tellsNothing.test(how) ? '' : how
  // "一个脚踩的" may be a "垃圾桶" or only its "盖子".
  if (sort && thing.length > 3 && areParts.test(thing.slice(-2))) return ''
  return [start + deed + sort, deed + sort, deed, ''].map((said) => said + thing).find(fits) ?? ''
}

/** "给孙女买的乐高", "棉鞋和糖" and "哈密瓜两个" name a thing and say nothing of it. */
function isName(clause: string): boolean {
  if (clause.startsWith('把')) return false
  const words = wordsIn(clause)
  const named = words.slice(words.findLastIndex(({ text }) => text === '的') + 1)
  const last = named.at(-1)
  return (
    last !== undefined &&
    ((isThing(last) && last.text.length > 1) ||
      joins.test(named.at(-2)?.text ?? '') ||
      last.kind === 'count') &&
    named.some(isThing) &&
    named.every((word) => !isSaid(word) || joins.test(word.text))
  )
}

/** "舅舅住院" and "妹妹考研" only say why something was bought. */
const saysOfSomeone = (clause: string) => clause.search(someone) === 0 && !clause.includes('的')

function weightOf(clause: string, isFirst: boolean): number {
  if (isRemark.test(clause) || (isFirst && isContext.test(clause))) return -1
  if ((isAside.test(clause) && !isPaidAtEnd.test(clause)) || (!isFirst && /[^吃喝摩新好]的$/.test(clause)))
    return 0
  if (isPresent.test(clause)) return 0.4
  if (/^(拿去|只[好能])/.test(clause)) return 4
  const room = fits(clause) && !/[没坏断丢完破碎病伤死]了$/.test(clause) ? 0.4 : 0
  const things = wordsIn(clause).filter(isThing)
  if (isOfAny.test(clause)) return 1 + room
  if (isOuting.test(clause)) return 2 + room
  // "给她租了一个月的自习室"
  const isWhole = fits(clause) || things.length > 0 || /[买租订办]了\S+的\p{Script=Han}{2,5}$/u.test(clause)
  const isNamed = isName(clause) && !(isFirst && saysOfSomeone(clause))
  return (isWhole && (isNamed || isPaid.test(clause)) ? 3 : things.length > 0 ? 2 : 1) + room
}

const isSaid = ({ kind }: Word) => kind === 'deed' || kind === 'link'

/** Whom "闺蜜失恋，请她吃了顿日料" means by "她" */
const someone =
  /[老小李王张刘陈杨赵黄周吴徐孙朱马胡郭林何高]([姐哥叔姨总]|师傅|老师)|大[爷妈叔哥姐]|[徒师][父兄姐弟妹]|妹子|外?孙[子女]?|侄[子女]|外甥女?|爸妈|老[爸妈]|爸爸?|妈妈?|老[公婆伴]|爷爷|奶奶|外[公婆]|姥[姥爷]|岳[父母]|婆婆|公公|媳妇|儿子|女儿|孩子|[表堂][哥姐弟妹]|哥哥?|姐姐?|弟弟?|妹妹?|舅舅|姑姑|阿姨|闺蜜|对象|[男女]朋?友|同事|室友|邻居|同学|小?朋友/u

/** "下水道堵了请人来通" of "厨房下水道堵了请人来通" */
function withWhat(clause: string, before = ''): string {
  if (
    !/^(?:半夜|连夜|赶紧)?[请找叫](人|个?师傅)\S?[通修弄看装补换搬](了|一下)?$|^叫人送了[一两]\S$|^(去|找)\S{1,4}[换修补改]$/.test(
      clause,
    )
  )
    return clause
  const both = wordsIn(before)
    .map(({ from }) => before.slice(from) + clause)
    .find(fits)
  // "半夜叫师傅来换水龙头" of "客人把水龙头拧断了，半夜叫师傅来换"
  const thing = thingOf(before)
  if (thing && !both?.includes(thing) && fits(clause + thing)) return clause + thing
  return both ?? clause
}

/** "大闸蟹八只，花雕酒一瓶" */
const isListed = (clause: string) => clause.length < 7 && isName(clause)

/** Of what somebody says in several clauses the one that tells what was paid for, the first of equal ones. */
export function clauseTold(text: string): string {
  // "去超市买盐结果买了一堆零食"
  const whole = text.replace(/^.+(?<![年季树株苗])结果(?=\S*[买办吃点花换拖搬]\S)/u, '')
  if (!/\p{Script=Han}/u.test(whole)) return whole
  // "下雨 没带伞 打了车", but not "饿了么 新白鹿餐厅 龙井虾仁"
  const isSpaced = /\s\S+\s/.test(whole)
  const isTalk = isSpaced && /(?<!饿)了|没/.test(whole)
  const clauses = whole.split(isTalk ? /[\s，,]+/ : between).flatMap((clause) => clause?.trim() || [])
  if (clauses.length < 2 || whole.includes('《') || (isSpaced && !isTalk)) return whole
  if (clauses.every(isListed))
    return clauses.map((_, place) => clauses.slice(0, place + 1).join('，')).findLast(fits) ?? whole
  if (!whole.includes('了') && !wordsIn(whole).some(isSaid)) return whole
  const told = clauses.map((clause, place) => {
    const name = completed(clause, clauses.slice(0, place))
    return { name, weight: name ? weightOf(name, place === 0) : 0 }
  })
  const most = Math.max(...told.map(({ weight }) => weight))
  const best = told.findIndex(({ name, weight }) => name && weight === most)
  const name = withWhat((most > 0 ? told[best]?.name : clauses[0]) ?? whole, clauses[best - 1])
  const [who = ''] = someone.exec(clauses[0] ?? '') ?? []
  const named = who && name !== clauses[0] ? name.replace(/(?<=请)[他她]们|[他她](?![们汀韦唑])/, who) : name
  return fits(named) ? named : name
}
