import { categoryWords } from '../../../core/words'
import { areAlike, knowsThing } from '../../category/categoryByWords'
import { isKin, isPerson, namesKind, namesNothing, tells } from '../names'
import type { Told, ToldRow } from './clues'
import { isSeller, isSomebody } from './sellers'
import { shortened } from './shortened'
import { isFee } from './thingsIn'
import { isMending, isOccasion, isPartOfPrice, isPurchase, isThought, isWish } from './thoughts'
import { fits } from './width'
import { isThing, wordsIn } from './wordsIn'

/** "密室逃脱" beside "部门小伙伴": the book has no such category. */
export const isOwnThing = (text: string) =>
  tells(text) && !isBroad.test(text) && knowsThing(text) && !(text in categoryWords)

export const isBack = /退[了货款回掉]*/g

/** What many bills of a book have in common. */
export const isBroad =
  /^(杂|其[他它]|孩子们?$|娃娃?$|[娘婆]家$|家(?![电具政装教居用])|日常(?!用品)|生活(?!费)|个人|公共(?!交通)|固定|必要|额外|临时|零星|意外$|特殊|开[支销]|花销|支出|费用|老[公婆爸妈娘])|[爸妈爷公婆哥姐弟妹母]$|奶奶$|^([吃喝穿用]的|吃喝|饮食|购物|人情(往来)?|送礼请客|副业|(家具|小)?家电|软件|居家物业|(兴趣)?爱好|家居|居住|朋友|分期|交通工具|银行手续|金融保险|孝敬家长|意外来钱|宝贝|网购|恋爱|约会|车|玩乐|休闲(玩乐)?|聚会玩乐|出行|出门|工作|生意|原料|成本|学习进修|培训进修|运动健身|金融|教育|育儿|家用|旅[游行](度假)?)$/

/** "车" has "篷布" in it, which tells more of "旧的烂了". */
const isWider = ({ column }: Told, one: Told, texts: Told[]) =>
  column === 'category' &&
  texts.some(
    (other) =>
      other !== one &&
      other.column === 'subcategory' &&
      (!isBroad.test(other.text) || knowsThing(other.text)),
  )

/** "Food & Drink" shows beside the name, as all categories do. */
const isEnglishKind = /^[A-Z][a-z]+([\s&]+[A-Z]?[a-z]+)*$/

/** "停车" tells what it was, "休闲娱乐" doesn't. */
const longestKind = 3
/** "生活费", but not "快捷消费" */
const isCost = /..(?<!消)[费钱]$/

/** What is paid again and again: who notes such a payment rarely says what it was. */
export const regular =
  /水电|[水电气煤网话车]费(?!用)|燃气|煤气|天然气|(?<!建)房(?![东子])|租|贷|物业|停车|托[班管]|加油|打车|(?<!赔偿)罚款|演唱会|理发(?!店)/

/** "羽绒服" was only washed, "热水器" only mended. */
const done = /^.?[洗修寄].{0,2}$/

/** The book has no category for it. */
export const fee = /年费|手续费|(?<!消费)税|利息|违约金|滞纳金/

/** It has one for each of them, which shows beside the name anyway. */
const ofIncomes = /工资|薪|奖|兼职|理财|利息|红包|礼金|退款/
const ofIncomesAlone = /^(工资|奖金|兼职|理财)$/
export const isShown = (kind: string, isIncome: boolean) =>
  isIncome ? ofIncomes.test(kind) : kind in categoryWords && !ofIncomesAlone.test(kind)

/** What somebody gets from a tenant, an office, at home or in a shop: "小公寓11月", "打车" and "停电两天" tell only what for, or why so little. */
const owed = /(?<!退)租(?!车)|^(营业额?|[出摆]摊)$|^报销|生活费|零花钱|[考课讲务班]费$/

/** "含水电", "和合唱团姐妹" and "楼下流浪猫" */
const isAlong =
  /^含|(的|流浪)[小大]?[猫狗]$|^[和跟]\S{0,4}(朋友|同[学事]|室友|闺蜜|家人|孩子|[兄爸妈哥姐弟妹叔姨])们?$/

/** "下大雨" stands beside "打车", "次卧" beside "房租", "年费" beside "信用卡", and "28寸" beside "箱子". */
function kindBeside(note: Told, { writer, isIncome, texts }: ToldRow): Told | undefined {
  if (note.column !== 'remark' && !(writer === 'book' && note.column === 'summary')) return undefined
  const charged = fee.test(note.text) ? undefined : texts.find(({ text }) => fee.test(text))
  const isGiver = (text: string) =>
    isKin.test(text) || (isPurchase.test(note.text) && !isShown(text, true) && !/^其[他它]/.test(text))
  const giver = isIncome && texts.find(({ column, text }) => /category$/.test(column) && isGiver(text))
  if (giver) return giver
  const kinds = texts.filter(
    (told) =>
      /goods|category$/.test(told.column) &&
      told.text.length > 1 &&
      !isBroad.test(told.text) &&
      !isEnglishKind.test(told.text) &&
      !isWider(told, note, texts),
  )
  const kind = (isIncome && kinds.find(({ text }) => owed.test(text))) || kinds[0]
  if (charged || !kind || isShown(kind.text, isIncome) || note.text.includes(kind.text.slice(0, 2)))
    return charged
  const isKnown = knowsThing(shortened(note.text).replace(isBack, ''))
  const isOther =
    knowsThing(kind.text) &&
    (!areAlike(note.text, kind.text) || (done.test(kind.text) && !/[洗修换补]/.test(note.text)))
  const isVague =
    isThought(note.text) ||
    ((kind.column === 'goods' || regular.test(kind.text)) && !wordsIn(note.text).some(isThing))
  const isNew = isIncome
    ? !owed.test(note.text) && (owed.test(kind.text) || isThought(note.text))
    : isOther || isAlong.test(note.text) || (isVague && !regular.test(note.text))
  const tellsKind =
    tells(kind.text) ||
    ((kind.column !== 'category' || kind.text.length <= longestKind) &&
      (knowsThing(kind.text) || isCost.test(kind.text)))
  return tellsKind && (isNew || !isKnown) ? kind : undefined
}

/** What people write beside their payments, as no shop does. */
const isOwnWord = ({ column }: Told, { writer }: ToldRow) =>
  column === 'message' || (writer === 'app' && column === 'remark')

/** "电影票" to a friend tells what for, but "加油" only cheers whoever sells fruit, and a group of friends sells nothing. */
export const isWritten = (text: string, one: Told) =>
  tells(text) || (!namesNothing(text) && (!knowsThing(one.text) || /群(\s|$)/.test(one.text)))

/** "采暖费" beside "沈阳惠天热电", "吃饭" beside "沧州", "早餐" beside "王姐", and "12月工资" and "培训费" beside whoever has paid them */
function purposeBeside(whom: Told, { writer, isIncome, texts }: ToldRow): Told | undefined {
  const isStranger = writer === 'book' && whom.column === 'party' && !knowsThing(whom.text)
  const payers = writer === 'bank' ? ['holder'] : writer === 'book' ? ['party', 'holder'] : []
  const isPayer = isIncome && payers.includes(whom.column) && !isPerson(whom.text) && !isFee.test(whom.text)
  return texts.find(
    ({ column, text }) =>
      ((column === 'goods' && (isStranger || (!knowsThing(whom.text) && isFee.test(shortened(text))))) ||
        (isPayer && !payers.includes(column) && !(writer === 'book' && /category$/.test(column)))) &&
      !namesNothing(text) &&
      knowsThing(text),
  )
}

/** "周琦" beside "订婚": a present is known by whom it was for, and so are wages and what was lent. */
const isForSomebody = /礼(?![盒品物服堂])|人情|份子|红包|孝敬|学费|押金|借|还(?![款本贷])/
/** "转到邮储存定期" goes to nobody else. */
const isMoved = /^转|转[到入出存]|定期|活期|还款|理财|贷|工资/
const whomBeside = (note: Told, { writer, isIncome, texts }: ToldRow) =>
  isForSomebody.test(note.text) ||
  (writer === 'bank' && note.column === 'goods' && !isMoved.test(note.text)) ||
  (!isIncome && note.text.includes('工资')) ||
  (writer === 'book' &&
    note.column === 'remark' &&
    texts.some(({ column, text }) => /category$/.test(column) && isForSomebody.test(text)))
    ? texts.find(
        ({ column, text }) =>
          (column === 'holder' || (column === 'party' && writer !== 'bank')) &&
          (writer === 'book' ? tells(text) : isSomebody(text)) &&
          fits(`${text} ${shortened(note.text)}`),
      )
    : undefined

/** "小雯" below "工资", as books name whom it was for */
const kindAbove: Rule = (one, { isIncome, texts }) =>
  !isIncome && one.column === 'subcategory' && isPerson(one.text)
    ? texts.find(({ column, text }) => column === 'category' && /工资|礼金|人情|红包|份子/.test(text))
    : undefined

type Rule = (one: Told, row: ToldRow, all: Told[]) => Told | undefined

/** "预付押金" beside "自如生活" */
const partOfPrice: Rule = (one, { texts }) => texts.find((told) => told !== one && isPartOfPrice(told.text))

/** "更换电机轴承" beside "台铃电动车专卖" */
const mended: Rule = (one, { writer, texts }) =>
  writer === 'app' && one.column === 'party'
    ? texts.find(({ column, text }) => column === 'goods' && isMending.test(text))
    : undefined

/** "封神" beside "万达影城" */
const noteBeside: Rule = (one, { writer, texts }) =>
  writer === 'book' && one.column === 'party'
    ? ['goods', 'remark']
        .flatMap((own) => texts.filter(({ column }) => column === own))
        .find(({ text }) => !namesKind(text) && !isThought(text) && fits(`${one.text} ${text}`))
    : undefined

/** "礼金" beside "张秀英", and "买药" beside "外婆" */
const sentFor: Rule = (one, { texts }) =>
  isSeller(one.column) && isSomebody(one.text)
    ? texts.find(
        ({ column, text }) =>
          ['goods', 'remark'].includes(column) && !namesNothing(text) && !/^..红包$|快乐/.test(text),
      )
    : undefined

const written: Rule = (one, row) =>
  row.texts.find((told) => told !== one && isOwnWord(told, row) && isWritten(told.text, one))

const thingBeside: Rule = (one, { texts }, all) =>
  knowsThing(one.text)
    ? undefined
    : all.find(
        (told) =>
          told !== one &&
          isOwnThing(told.text) &&
          !isWider(told, one, texts) &&
          !one.text.startsWith(told.text.slice(0, 2)),
      )

/** "周小雨-2027年度" beside "居民医保缴费" */
const paidForWhom: Rule = (one, { writer, texts }) =>
  writer === 'app' && /[缴交]费$/.test(one.text)
    ? texts.find(({ column, text }) => column === 'goods' && isPerson(text.replace(/[-－—].*/, '')))
    : undefined

/** "父亲节快乐" beside "晓薇" */
const wishBeside: Rule = (one, row) => {
  if (!isSeller(one.column)) return undefined
  const isFriend = isSomebody(one.text) || isKin.test(one.text)
  if (!isFriend && knowsThing(one.text)) return undefined
  return row.texts.find(
    (told) =>
      (isFriend || isOwnWord(told, row) || row.writer === 'bank') &&
      !/category$/.test(told.column) &&
      (isWish.test(told.text) || isOccasion.test(told.text)),
  )
}

/** "母亲节" beside "礼金" */
const occasion: Rule = (one, { isIncome, texts }) =>
  /category$/.test(one.column) && (isShown(one.text, isIncome) || isBroad.test(one.text))
    ? texts.find(({ column }) => column === 'remark')
    : undefined

/** "收钱码收款" beside "*明" */
const hidden: Rule = (one, { texts }) =>
  /^\*+.$|^.\*+$/u.test(one.text) ? texts.find(({ column }) => column === 'goods') : undefined

/** What tells most first. */
const rules = [
  ...[partOfPrice, paidForWhom, mended, noteBeside, sentFor, written, thingBeside, wishBeside],
  ...[purposeBeside, whomBeside, kindBeside, kindAbove, occasion, hidden],
]

/** What else tells of a payment that is known best by one of its texts. */
export function besideOf(one: Told, row: ToldRow, all: Told[]): Told | undefined {
  for (const rule of rules) {
    const other = rule(one, row, all)
    if (other) return other
  }
  return undefined
}
