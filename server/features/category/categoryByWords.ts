import { Latest } from '../../core/Latest'
import type { Category } from '../../core/schema'
import { simplified } from '../../core/simplified'
import { categoryOfThingIn } from '../../core/things'
import { categoryWords, marketWords, paymentWords } from '../../core/words'

/** Longer words first, so that they are found where a shorter one begins alike. */
const patterns = Object.entries(categoryWords).map(([name, list]) => {
  const words = list.trim().split(/\s+/)
  return [name, new RegExp(words.sort((one, other) => other.length - one.length).join('|'), 'giu')] as const
})

/** "健身月卡" and "房贷还款" belong to what was paid for, as "拼多多 雨鞋" does. */
const weightOf = (word: string) =>
  marketWords.test(word) ? 0.5 : paymentWords.test(word) ? 1.5 : word.length

/** "瑞幸咖啡(火车站店)" sells no journeys, nor does "全季酒店济南火车站店", and "家润多超市雨花店" no flowers. */
const branch =
  /(?<=[(（])[^()（）]{0,30}(?:[站场院学校园寓舍心路街道城区楼口山桥湾坝坪谷里巷门港河江湖]|(?<!鲜)花|高铁|万达|银泰)店(?=[)）])|(?<=酒店|宾馆|超市|百货|商场|药房|餐厅|面馆|奶茶|咖啡|火锅|烧烤)\p{Script=Han}{2,12}店(?!\p{L})/gu

/** "汽车票" pays for no car, nor does "长途汽车". */
const ofBuses = /(?<=长途)汽车|汽车(?=票|[东南西北]?客?运?站)/g

/** "交通罚款" is paid for a car, and "交通银行" carries nobody. */
const noTraffic = /交通(?=罚款|违[法章]|银行)/g

/** "水果茶" is a drink, "水果湖" a part of Wuhan, and "花果园" one of Guiyang. */
const noFruit = /水(?=果[茶湖])|花果园/g

/** "麦当劳&麦咖啡" sells more than coffee, and what a tea shop's drink tastes of is no fruit. */
const ofShops =
  /(?<=麦当劳)\s?[&＆+]?\s?麦咖啡|(?<=喜茶|奈雪|古茗|茶百道|沪上阿姨|一点点|蜜雪冰城|茶姬|益禾堂|书亦|茉莉奶白|甜啦啦).+/g

/** Whoever goes to "地铁-博物馆站" pays for the way only. */
const stops = /(?<=地铁|公交|乘车).{1,12}站/g

/** They are no children, though they have toys, and neither their snacks nor their haircuts are ours. */
const ofPets = /毛孩子|((?<![天熊])[猫狗][咪狗]?|鹦鹉|仓鼠|宠物)\S{0,2}(零食|玩具|体检|看病|医疗|爬架|美容)/g

/** Nobody's face is washed there. */
const ofCars = /(?<=[洗汽爱]车)美容/g

/** What a child is wished with a red packet. */
const ofWishes = /好好学习|学习进步/g

/** Of "话剧《茶馆》门票" the title tells nothing, nor does the place of "必胜客(八佰伴店)", unless it stands alone. */
const asides = /《[^《》]{1,30}》|(?<=[(（])[^()（）]{1,30}(?=店[)）])/g
function withoutAsides(text: string): string {
  const rest = text.replace(asides, '')
  return rest !== text && knowsThing(rest) ? rest : text
}

/** Of one payment the same texts are looked at again and again, and many have the same. */
const known = new Latest<string[]>(1000)

/** The categories that a text may mean: the longest word tells most, and of equal ones the last. */
const meantBy = (text: string) => known.get(text) ?? known.set(text, categoriesIn(text))

function categoriesIn(whole: string): string[] {
  const text = simplified(whole)
  const found = patterns.flatMap(([name, pattern]) => {
    // A long text may have hundreds of them.
    let best: { name: string; weight: number; place: number } | undefined
    for (const { 0: word, index: place } of text.matchAll(pattern)) {
      const weight = weightOf(word)
      if (!best || weight >= best.weight) best = { name, weight, place }
    }
    return best ?? []
  })
  return found
    .sort((one, other) => other.weight - one.weight || other.place - one.place)
    .map(({ name }) => name)
}

/** They tell whom something was for, and not what it was. */
const ofPeople = ['长辈', '亲友', '社交']

const thingsIn = (text: string) => meantBy(text).filter((name) => !ofPeople.includes(name))
export const knowsThing = (text: string) => thingsIn(text).length > 0

const foods = ['咖啡', '水果', '蔬菜', '零食', '餐饮', '烟酒']

/** Whether two texts may be of one kind, as "猫" and "猫粮" are, or "排骨" and "夜宵", but not "空调" and "电费". */
export const areAlike = (one: string, other: string) => {
  const kindsIn = (text: string) => thingsIn(text).map((name) => (foods.includes(name) ? '餐饮' : name))
  const kinds = kindsIn(one)
  return kindsIn(other).some((kind) => kinds.includes(kind))
}

const isSameWord = (one: string, other: string) => one.trim().toLowerCase() === other.trim().toLowerCase()

/**
 * Of the book's categories the one that a bill from elsewhere belongs to: that of the name, else what the texts tell,
 * the first one first, else "其他", else the first of its kind. None only when the book has none of that kind.
 */
export function categoryByWords(
  categories: readonly Category[],
  flowType: string,
  [name = '', ...others]: readonly string[],
): Category | undefined {
  const ofKind = categories.filter(({ flow_type }) => flow_type === flowType)
  const named = (text: string) => ofKind.find((category) => isSameWord(category.name, text))
  const other = named('其他')
  const told = (text: string) => {
    const own = ofKind.find((category) => category !== other && text.includes(category.name))
    if (own) return own
    return meantBy(text).map(named).find(Boolean)
  }
  const found = named(name)
  if (found) return found
  // Whatever is given away, and to whom.
  const gift = [name, ...others].some((text) => text.includes('捐')) && named('捐赠')
  if (gift) return gift
  const texts = [name, ...others]
    .map(withoutAsides)
    .filter(Boolean)
    .map((text) =>
      text
        .replace(branch, '')
        .replace(stops, '')
        .replace(ofBuses, '客车')
        .replace(noTraffic, '')
        .replace(noFruit, '')
        .replace(ofShops, '')
        .replace(ofPets, '宠物')
        .replace(ofCars, '')
        .replace(ofWishes, ''),
    )
  const thing = () => texts.map(categoryOfThingIn).find(Boolean) ?? ''
  return texts.map(told).find(Boolean) ?? named(thing()) ?? other ?? ofKind[0]
}
