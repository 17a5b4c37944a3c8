import { knowsThing } from '../../category/categoryByWords'
import { isThing, type Word, wordsIn } from './wordsIn'

/* What people write beside a payment that isn't what was paid for. */

/** "牛肉粉加蛋" and "猪肉和藕" name only things. */
const isSaid = ({ kind, text }: Word) => (kind === 'deed' || kind === 'link') && !/^[和加]$/.test(text)

/** "周六" and "AA" of "周六沙滩露营AA" */
const dayOrShare = /^([上这]?周|星期)[一二三四五六日天末](?=.{2})|(?<=.{2})((费用)?AA制?|[分平]摊)$/gi

/** "空调开太猛", "地铁没了" and "发工资了奖励自己" say why or how, not what was paid for, as "给学员带的水" does. */
export function isThought(whole: string): boolean {
  const text = whole.replace(dayOrShare, '')
  // "加肉" beside "抓饭", and "馕坑用" beside "无烟煤"
  if (
    /^加(?![油班湿])|[^家日药费]用$|^(没|不(?![锈粘二干]))|^还[剩有没在是要行能差]|^(懒得|难得|来不及|顾不上)/.test(
      text,
    )
  )
    return true
  // "跳绳 学校要的" begins with the thing.
  const [first = ''] = text.split(/[\s,，、?？!！]/)
  if (first !== text && (knowsThing(first) || wordsIn(first).some(isThing)) && !isThought(first)) return false
  if (
    /^第.天|了$|分.次[交付]|^第.次$|部分$|另[算付]$|不算$|[收给付交]的$|没\p{Script=Han}{1,2}起来$/u.test(
      text,
    )
  )
    return true
  // "三楼漏水修屋顶"
  if (/[修换装补通][^了的]{2,4}$/.test(text)) return false
  const words = wordsIn(text)
  // "摊车轮子坏了换一个"
  if (words.some(isThing) && words.some(({ kind, text }) => kind === 'deed' && /^[买换修配补租]/.test(text)))
    return false
  // "盖碗茶坐了一下午"
  if (words[0]?.kind === 'thing') return false
  const last = words.at(-1)
  const behind = words.slice(words.findLastIndex(({ text: word }) => word.endsWith('的')) + 1)
  const isNamed = behind.length < words.length && behind.length > 0 && !behind.some(isSaid)
  return (
    last !== undefined &&
    ['link', 'deed', 'count', 'other'].includes(last.kind) &&
    !knowsThing(last.text) &&
    words.some(isSaid) &&
    !isNamed
  )
}

/** "预付押金" beside "自如生活": it may come back, and more may be due. */
export const isPartOfPrice = (text: string) =>
  /^.{0,5}(押金|[定订]金|尾款|保证金|逾期费|赔偿[费金款]?|滞纳金|违约金)(退[还回])?$|^[还借]钱$|(^|[-－—])会员(储值|充值)$/.test(
    text,
  )

/** "买羽绒服" beside money that has come tells what that is for, not what it is. */
export const isPurchase =
  /^(给\S{1,3}|[去拿用]|提取|生日|过[年节])?(买(?!一送)|[交付](?![了给完])|报(?!销)[名班考])\S/

/** "大碗 加蛋" and "两份带走" say nothing of what was eaten. */
export const isServing =
  /^([大中小][碗份杯]|[一二两三四五六\d]+[碗份杯位]|加(?![班工油氟固装湿急雪])\S{1,4}|[少多不免要]\S{1,3}|[微中]?辣|带走|打包|堂食|[\s,，、+])+$/u

/** Without room for both, whoever has sent a present tells more. */
export const isWish = /^祝|(快乐|成功|大吉|之喜|百年好合|寿比南山)\P{L}*$|不好意思|谢谢|辛苦/u

/** "吴倩 生日" is no other present than "吴倩 中秋节". */
export const isOccasion = /^(生日|七夕|除夕|新婚|春节|中秋|端午|元旦|\p{Script=Han}{2}节)(红包|礼物)?$/u

/** Who has done it is known by many other things, too. */
export const isMending =
  /^(更?换|维?修|补)(?![购乘课习脸发卡票货护复身辞远正剪容行血水充钙贴妆肾新季装]|电(?![池瓶机位源线路容]))\p{Script=Han}{2,}|\p{Script=Han}{2}(更换|维修)$|^换[屏锁胎]$|^补胎$|^加氟$/u
