import { categoryWords } from '../../../core/words'
import { areAlike, knowsThing } from '../../category/categoryByWords'
import { appOf, isPerson, namesKind, namesNothing, tells } from '../names'
import { withoutCarrier } from '../payments'
import type { Told, ToldRow } from './clues'
import { namesAmong } from './namesAmong'
import { fits } from './phrases'
import { isRegistered, shortened } from './shortened'
import { wordsIn } from './wordsIn'

export const textsIn = (columns: Record<string, string>): Told[] =>
  Object.entries(columns)
    .map(([column, text]) => ({ column, text: appOf(withoutCarrier(text)) || withoutCarrier(text) }))
    .filter(
      ({ text }, place, all) =>
        text && text !== '合计' && all.findIndex((other) => other.text === text) === place,
    )

/** They tell what many payments have in common. */
const general = ['way', 'subcategory']
/** "薛**", "t_1538****" */
const isMasked = /\*{2}/

/** "密室逃脱" beside "部门小伙伴": the book has no such category. */
const isThing = (text: string) => tells(text) && knowsThing(text) && !(text in categoryWords)

const ofIncomes = /工资|薪|奖|兼职|理财|利息|红包|礼金|退款|报销/
const isBack = /退[了货款回掉]*/g

/** "停车" tells what it was, "休闲娱乐" doesn't. */
const longestKind = 3

/** What somebody gets who owns a flat, or has paid for an office: "小公寓11月" and "打车" tell only what for. */
const ofOwners = /(?<!退)租(?!车)|^报销/
const comesBeside = (note: Told | undefined, { isIncome, texts }: ToldRow) =>
  isIncome && note?.column === 'remark' && !ofOwners.test(note.text)
    ? texts.find(({ column, text }) => /category$/.test(column) && ofOwners.test(text))
    : undefined

/** "宣威火腿" is known without them. */
const isBroad = /^(吃喝|饮食|购物|人情(往来)?|送礼(请客)?)$/

/** "生活费" */
const isCost = /..[费钱]$/

/** "空调开太猛" and "发工资了奖励自己" say why or how, not what was paid for. */
function isThought(text: string): boolean {
  // "给学员带的水" ends with the thing.
  if (/的\p{Script=Han}{1,3}$/u.test(text)) return false
  const kinds = wordsIn(text).map(({ kind }) => kind)
  const [last = ''] = kinds.slice(-1)
  return (
    ['link', 'deed', 'count', 'other'].includes(last) &&
    kinds.some((kind) => kind === 'link' || kind === 'deed')
  )
}

/** "下大雨" beside "打车", "阿桂半月" beside "工资" that somebody has paid, or "3间" beside "房费". */
function kindBeside(note: Told | undefined, { isIncome, texts }: ToldRow): Told | undefined {
  if (note?.column !== 'remark') return undefined
  const isKnown = knowsThing(shortened(note.text).replace(isBack, ''))
  if (isKnown && (isIncome || !isThought(note.text))) return undefined
  return texts.find(
    ({ column, text }) =>
      !isBroad.test(text) &&
      !(isKnown && areAlike(note.text, text)) &&
      (isIncome
        ? /category$/.test(column) && knowsThing(text) && !ofIncomes.test(text)
        : text === '工资' ||
          ((column === 'subcategory' || (column === 'category' && text.length <= longestKind)) &&
            (knowsThing(text) || isCost.test(text)) &&
            !(text in categoryWords))),
  )
}

/** The book has no category for it. */
const fee = /年费|手续费|税|利息|违约金|滞纳金/
/** "年费" beside "信用卡" */
const feeBeside = (note: Told | undefined, { texts }: ToldRow) =>
  note?.column === 'remark' && !fee.test(note.text) ? texts.find(({ text }) => fee.test(text)) : undefined

/** What is paid again and again: who notes such a payment rarely says what it was. */
const regular = /水电|[水电气煤网话车]费|燃气|煤气|天然气|房|租|贷|物业|停车|加油|打车|罚款|演唱会|理发/

/** What people write beside their payments, as no shop does. */
const isOwnWord = ({ column }: Told, { writer }: ToldRow) =>
  column === 'message' || (writer === 'app' && column === 'remark')

/** "电影票" to a friend tells what for, but "加油" only cheers whoever sells fruit. */
const isWritten = (text: string, one?: Told) =>
  tells(text) || (!namesNothing(text) && !knowsThing(one?.text ?? ''))

/** "吃饭" beside "沧州", or "早餐" beside "王姐" */
const purposeBeside = (whom: Told | undefined, { writer, texts }: ToldRow) =>
  writer === 'book' && whom?.column === 'party' && !knowsThing(whom.text)
    ? texts.find(({ column, text }) => column === 'goods' && !namesNothing(text) && knowsThing(text))
    : undefined

/** "12月工资" beside "苏州澄湖医院" */
const earnedBeside = (whom: Told | undefined, { writer, isIncome, texts }: ToldRow) =>
  writer === 'bank' && isIncome && whom?.column === 'holder' && !isPerson(whom.text)
    ? texts.find(({ column, text }) => column !== 'holder' && knowsThing(text) && !namesNothing(text))
    : undefined

/** Without room for both, whoever has sent a present tells more. */
const isWish = /^祝|(快乐|百年好合|寿比南山)$/

/** "9月物业费" says what "代扣物业费" does. */
const saysThat = (other = '', text: string) =>
  other.toLowerCase().includes(text.toLowerCase()) || (/..费$/.test(text) && other.endsWith(text.slice(-3)))

/** What a payment's bill is called. Its category shows beside it anyway. */
export function nameOf(row: ToldRow): string {
  const all = namesAmong(row)
  const names = all.filter(({ column }) => column !== 'category')
  const category = row.texts.find(({ column }) => column === 'category')?.text ?? ''
  const isTold = names.some(({ text }) => tells(text))
  const telling = names.filter(
    ({ text }) => tells(text) || (!namesNothing(text) && (namesKind(text) || !isTold)),
  )
  // "路边" beside "补胎" tells nothing.
  const vague = names.filter(({ text }) => namesKind(category) || knowsThing(text))
  const [one, ...others] = telling.length > 0 ? telling : vague
  const named =
    others.find(
      ({ column, text }) => !general.includes(column) && !namesNothing(text) && !isMasked.test(text),
    ) ??
    row.texts.find((told) => told !== one && isOwnWord(told, row) && isWritten(told.text, one)) ??
    (one && !knowsThing(one.text) ? all.find((told) => told !== one && isThing(told.text)) : undefined) ??
    purposeBeside(one, row)
  const kind = named ? undefined : (feeBeside(one, row) ?? comesBeside(one, row) ?? kindBeside(one, row))
  const other = named ?? kind
  const both = row.texts.filter((told) => told === one || told === other)
  const shown = both.map(({ text }) => shortened(text))
  const isMore = !shown.some((text, place) => saysThat(shown[1 - place], text))
  const isRoomy = isMore && fits(shown.join(' '))
  const isSent = row.texts.some(({ column, text }) => column === 'way' && text === '转账')
  const stranger = both.find(({ column, text }) => column === 'party' && (isSent || !knowsThing(text)))
  const thing = both.find(
    (told) =>
      told !== stranger &&
      !isWish.test(told.text) &&
      (isThing(told.text) || (told.column === 'message' && tells(told.text))),
  )
  // "电影票钱" tells more than who has lent it, and a company that nobody knows tells nothing.
  if (isMore && stranger && thing && (!isRoomy || isRegistered(stranger.text))) return shortened(thing.text)
  // "水电煤" tells more than what somebody thinks of it.
  if (
    isMore &&
    !isRoomy &&
    kind &&
    (regular.test(kind.text) || (!row.isIncome && isThought(one?.text ?? '')))
  )
    return shortened(kind.text)
  // Who pays "助研津贴" is known anyway.
  const earned = isRoomy ? undefined : earnedBeside(one, row)
  if (earned) return shortened(earned.text)
  // Of two that are as good it has both, where there is room.
  return isRoomy ? shown.join(' ') : shortened(one?.text ?? '')
}
