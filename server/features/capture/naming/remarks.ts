import { fits } from './width'

const sum = String.raw`(花了?|一?共|总共|才|人均|每人)?\s?[¥￥]?\d{1,3}(\.\d+)?\s?(元|块钱?)?`
const much = String.raw`(一?点|些|不少|好多|[\d一两二三四五六七八九十百千]+[块元]?)?`
const remark = [
  String.raw`[x×*]\s?\d+|第[一二三四五六七八九十\d]+次了?|一?共?[一两二三四五六七八九十\d]+[份次]`,
  String.raw`[(（]?(AA制?|[一两二三四五六七八九十\d]+个?人(平摊|平分|AA|分))[)）]?`,
  String.raw`(刷|用)[了的]?\S{0,3}(信用卡|花呗|白条|券|满减|积分)|[(（]?(现金|微信|支付宝|花呗|信用卡)付?[的款]?[)）]?|打了?[\d一二三四五六七八九.]*折|[\d一二三四五六七八九.]+折|(朋友|熟人|员工|内部|会员|活动|优惠|特|半)价|分[两三四五六\d]+[次期][付交给]?[的清]?|只[收付给花]了(\S{0,3}费|钱)`,
  String.raw`(有点|有些|真|太|好|还|挺|比\S{1,3})?(贵|便宜)(死|啊|多)?了?(\d+块?)?|[心肉]疼(得\S{1,3})?|不?值得?了?|划算|打折了?|(又|终于)?([涨降跌]|[多少]发)了${much}|(终于|刚刚?|已经?)?(到账|发下来|下来|发)了|[迟晚早]发?了[一两二三四五六七八九十几\d]+天|比\S{1,3}[多少高低]了?${much}|(味道|口味|质量)?(不|还|很|真|挺|太)?(好[吃喝用看玩]|难[吃喝用看]|不错|一般)`,
  String.raw`双(十[一二]|1[12])|先?[付交]了?([一两三四五六半\d]个?[年月])|上当了?|被[坑骗宰]了?|(邮费|运费|车费)(另[算付]|自理|到付)|[等已待可能]报销了?|记一下|还没付完|小票丢了|(下次|以后|再也)\S{0,3}不\S{1,2}了|[老我他她爸妈]\S{0,2}[付出]的钱?`,
].join('|')
/** "有点贵" says nothing of what it was. */
export const isRemark = new RegExp(`^(${remark}|${sum})+$`)

/** "，有点贵", "（AA）", "赔了三百" and " 120元" behind what was paid for */
const behind = new RegExp(
  String.raw`(?<=\p{Script=Han}{2})([\s，,。;；、]+(${remark}|${sum})|(?<!.*[-－—].*|[了券退收])\d+(元|块钱?)|[(（](${remark})[)）]|(?<=\S{4})([\s，,]+\S{0,3}|客户|老板|人家|对方|赶紧)?又?[多少]?(打赏|[收给付花扣赔补罚充交套])了(双倍|[一二两三四五六七八九十百千万\d]{1,6}[块元]?))$`,
  'u',
)
/** "补的啤酒" behind "跨年烧烤我那份" */
const besideShare = /(?<=\p{Script=Han}{2}(我?那份|一半|AA制?|[平均]摊))[\s，,]+\p{Script=Han}+$/u
/** Who has come to mend it tells nothing of what was broken. */
const byWorker =
  /(?<=\p{Script=Han}{4})[\s，,]*[请找叫]?(\p{Script=Han}[工修])?师傅(来|到)?(上门|家里)(来?了)?$/u
const marks = /([\s!！。~～.…，,\p{Extended_Pictographic}]|\u{fe0f})+$/u

/** "补记：" and "1.5 " */
const noted = /^([(（]?补(记|上|昨天)?的?[)）:：\s]\s*|\d{1,2}[./]\d{1,2}\s+)(?=\p{Script=Han}{3})/u

/** People add how they have paid, and what they think of it. Of that goes as much as has no room. */
export function withoutRemarks(text: string): string {
  let [rest, last] = [fits(text) ? text : text.replace(noted, ''), '']
  while (!fits(rest) && rest !== last) {
    last = rest
    rest = rest.replace(marks, '').replace(behind, '').replace(besideShare, '').replace(byWorker, '')
  }
  return rest
}

/** "昨天" and "12号" */
const when =
  /^(([今昨前明][天晚日早]|(上?周|星期)[一二三四五六日天末]|上周|\d{1,2}[号日]|[早中晚]上|中午|[上下]午(\d+点)?|傍晚|\p{Script=Han}{2,3}第[一二三]天(上班)?|\S{0,2}(奖金|工资)(下来|到账)了?|下班[后路上]*|刚刚?|国庆|春节|五一|元旦|(过年|中秋|端午|冬至|除夕|七夕|腊八|三八|清明|元宵|\p{Script=Han}{2}节|大年初\S|正月\S{1,2})节?(?=[给跟和陪带请送去回买]))的?\s*)*(?=\p{Script=Han}{3})/u

/** When it was tells less than what a name has lost by it. */
export const withoutDay = (text: string) => text.replace(when, '')
