import { Latest } from '../../core/Latest'
import type { Category } from '../../core/schema'
import { simplified } from '../../core/simplified'
import { categoryOfThing, categoryOfThingIn } from '../../core/things'
import { categoryHints, categoryWords, marketWords, paymentWords, surnames } from '../../core/words'

/** Longer words first, so that they are found where a shorter one begins alike. */
const patterns = [categoryWords, categoryHints].flatMap((lists) =>
  Object.entries(lists).map(([name, list]) => {
    const words = list.trim().split(/\s+/)
    const pattern = new RegExp(words.sort((one, other) => other.length - one.length).join('|'), 'giu')
    return { name, pattern, isHint: lists === categoryHints }
  }),
)

/** "健身月卡" and "房贷还款" belong to what was paid for, as "拼多多 雨鞋" does. */
const weightOf = (word: string) =>
  marketWords.test(word) ? 0.5 + word.length / 100 : paymentWords.test(word) ? 1.5 : word.length

/** What texts say beside what was paid for, and what stands there instead. */
const misleading: [RegExp, string][] = [
  // "瑞幸咖啡(火车站店)" sells no journeys, nor does "全季酒店济南火车站店", and "家润多超市雨花店" no flowers.
  [
    /(?<=[(（])[^()（）]{0,30}(?:[站场院学校园寓舍心路街道城区楼口山桥湾坝坪谷里巷门港河江湖]|(?<!鲜)花|高铁|万达|银泰)店(?=[)）])|(?<=酒店|宾馆|超市|百货|商场|药房|餐厅|面馆|奶茶|咖啡|火锅|烧烤)\p{Script=Han}{2,12}店(?!\p{L})/gu,
    '',
  ],
  // Whoever goes to "地铁-博物馆站" pays for the way only.
  [/(?<=地铁|公交|乘车).{1,12}站/g, ''],
  // "汽车票" pays for no car, nor does "长途汽车".
  [/(?<=长途)汽车|汽车(?=票|[东南西北]?客?运?站)/g, '客车'],
  // "交通罚款" is paid for a car, and "交通银行" carries nobody.
  [/交通(?=罚款|违[法章]|银行|管理|警察)/g, ''],
  // "水果茶" is a drink, "水果湖" a part of Wuhan, and "花果园" one of Guiyang.
  [/水(?=果[茶湖])|花果园/g, ''],
  // "麦当劳&麦咖啡" sells more than coffee, and what a tea shop's drink tastes of is no fruit.
  [
    /(?<=麦当劳)\s?[&＆+]?\s?麦咖啡|(?<=喜茶|奈雪|古茗|茶百道|沪上阿姨|一点点|蜜雪冰城|茶姬|益禾堂|书亦|茉莉奶白|甜啦啦).+/g,
    '',
  ],
  // They are no children, though they have toys, and neither their snacks nor their haircuts are ours.
  [
    /毛孩子|[喵汪]星人|宠物\p{Script=Han}+|((?<![天熊])[猫狗][咪狗]?|鹦鹉|仓鼠)\S{0,2}(零食|玩具|罐头|体检|看病|医疗|爬架|围栏|美容)/gu,
    '宠物',
  ],
  // Nobody's face is washed there.
  [/(?<=[洗汽爱]车)美容/g, ''],
  // What a child is wished with a red packet, and who has got one.
  [/好好学习|学习进步|(快递|外卖)(小哥|员)/g, ''],
  // "充值60钻石" buys no jewels.
  [/\d+\s?钻石/g, ''],
  // A bank's ways: "手机银行" sells no phones, and "太原铁路支行" no journeys.
  [/手机(?=转账|支付|付款)|(手机|网上|掌上)银行|\p{Script=Han}{2,8}支行|(?<=集团|公司)工会(委员会)?/gu, ''],
]
const withoutMisleading = (text: string) =>
  misleading.reduce((rest, [form, instead]) => rest.replace(form, instead), text)

/** Of "话剧《茶馆》门票" the title tells nothing, nor does the place of "必胜客(八佰伴店)", unless it stands alone. */
const asides = /《[^《》]{1,30}》|(?<=[(（])[^()（）]{1,30}(?=店[)）])/g
function withoutAsides(text: string): string {
  const rest = text.replace(asides, '')
  return rest !== text && knowsThing(rest) ? rest : text
}

interface Meaning {
  /** Of a category. */
  name: string
  weight: number
  place: number
  isHint: boolean
}

/** Of one payment the same texts are looked at again and again, and many have the same. */
function remembered<Answer>(answer: (text: string) => Answer): (text: string) => Answer {
  const answers = new Latest<{ answer: Answer }>(1000)
  return (text) => (answers.get(text) ?? answers.set(text, { answer: answer(text) })).answer
}

/** The categories that a text may mean: the longest word tells most, and of equal ones the last. */
const meaningsOf = remembered(meaningsIn)

function meaningsIn(whole: string): Meaning[] {
  const text = simplified(whole)
  return patterns
    .flatMap(({ name, pattern, isHint }) => {
      // Most texts have none.
      if (text.search(pattern) < 0) return []
      // A long text may have hundreds of them.
      let best: Meaning | undefined
      for (const { 0: word, index: place } of text.matchAll(pattern)) {
        const weight = weightOf(word)
        if (!best || weight >= best.weight) best = { name, weight, place, isHint }
      }
      return best ?? []
    })
    .sort(tellingMostFirst)
}

function tellingMostFirst(one: Meaning, other: Meaning) {
  return other.weight - one.weight || other.place - one.place || Number(other.isHint) - Number(one.isHint)
}

/** They tell whom something was for, and not what it was. */
const ofPeople = ['长辈', '亲友', '社交']

const thingsIn = (text: string) =>
  meaningsOf(text).flatMap(({ name, isHint }) => (isHint || ofPeople.includes(name) ? [] : name))
export const knowsThing = (text: string) => thingsIn(text).length > 0
export const knowsKind = (text: string) => meaningsOf(text).some(({ name }) => !ofPeople.includes(name))

const foods = ['咖啡', '水果', '蔬菜', '零食', '餐饮', '烟酒']

/** Whether two texts may be of one kind, as "猫" and "猫粮" are, or "排骨" and "夜宵", but not "空调" and "电费". */
export const areAlike = (one: string, other: string) => {
  const kindsIn = (text: string) => thingsIn(text).map((name) => (foods.includes(name) ? '餐饮' : name))
  const kinds = kindsIn(one)
  return kindsIn(other).some((kind) => kinds.includes(kind))
}

const plain = (name: string) => name.trim().toLowerCase()

const given = /捐|(腾讯|蚂蚁|支付宝)公益|慈善/

/** "韩雪梅" is no plum. */
const names = new RegExp(`(?<=^|\\s|发给)[${surnames}]\\p{Script=Han}{2}(?=\\s|$)`, 'gu')
const withoutNames = (text: string) => text.replace(names, (word) => (categoryOfThing.has(word) ? word : ''))
const kindOfThing = remembered((text) => categoryOfThingIn(withoutNames(text)))
const partsTelling = remembered((text) => withoutMisleading(withoutAsides(text)))

/** Whatever it sells. */
const anyShop = /旗舰店|专[营卖]店|官方网?店|商贸|商场|劝业场|\b(amazon|ebay)\b/i

/** Such a word tells only where something was bought. */
const weakest = 1

/**
 * Of the book's categories the one that a bill from elsewhere belongs to: that of the name, else what the texts tell,
 * the first one first, else "其他", else the first of its kind. None only when the book has none of that kind.
 */
export function categoryByWords(
  categories: readonly Category[],
  flowType: string,
  texts: readonly string[],
): Category | undefined {
  const ofKind = categories.filter(({ flow_type }) => flow_type === flowType)
  return categoryTold(categories, flowType, texts) ?? ofKind.find(({ name }) => name === '其他') ?? ofKind[0]
}

/** None where no text tells it. */
export function categoryTold(
  categories: readonly Category[],
  flowType: string,
  [name = '', ...others]: readonly string[],
): Category | undefined {
  const ofKind = categories.filter(({ flow_type }) => flow_type === flowType)
  const byName = new Map(ofKind.toReversed().map((category) => [plain(category.name), category]))
  const named = (text: string) => byName.get(plain(text))
  const found = named(name)
  if (found) return found
  const all = [name, ...others]
  // Whatever is given away, and to whom.
  const gift = all.some((text) => given.test(text)) && named('捐赠')
  if (gift) return gift
  const texts = all.filter(Boolean).map(partsTelling)
  const meanings = texts.map((text) =>
    [
      ...ofKind.flatMap(({ name }) =>
        name !== '其他' && text.includes(name)
          ? { name, weight: weightOf(name) + 0.5, place: 0, isHint: false }
          : [],
      ),
      ...meaningsOf(text).filter((meaning) => named(meaning.name)),
    ].sort(tellingMostFirst),
  )
  const told = (some: Meaning[]) => {
    const [best] = some
    if (!best) return undefined
    // "骑行" may be a way to work or a sport, and "水果零食" are two: other texts tell.
    const equal = some.filter(({ weight, place }) => weight === best.weight && place === best.place)
    const isMeantToo = ({ name }: Meaning) =>
      !ofPeople.includes(name) &&
      meanings.some(([first, second]) => first?.name === name && first.weight !== second?.weight)
    return named((equal.find(isMeantToo) ?? best).name)
  }
  const isStrong = ([best]: Meaning[]) => best !== undefined && best.weight >= weakest
  const elders = meanings.some((some) => isStrong(some) && some[0]?.name === '长辈') && named('长辈')
  const byThing = (text: string) => {
    const kind = kindOfThing(text)
    return kind === '其他' ? undefined : named(kind)
  }
  for (const [at, text] of texts.entries()) {
    const some = meanings[at] ?? []
    const found = isStrong(some) ? told(some) : elders || byThing(text)
    if (found) return found
  }
  return (
    told(meanings.find(([best]) => best) ?? []) ??
    (texts.some((text) => anyShop.test(text)) ? named('购物') : undefined)
  )
}
