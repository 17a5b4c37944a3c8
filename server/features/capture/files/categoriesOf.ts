import { groupBy } from '../../../../shared/groupBy'
import type { Category } from '../../../core/schema'
import { categoryWords } from '../../../core/words'
import { categoryByWords, categoryTold, notSold } from '../../category/categoryByWords'
import type { FileBill, Kind } from './filePayment'

const any = (names: string) => new RegExp(`^(${names.replaceAll(' ', '|')})$`)

/** What they need belongs to them. */
const ofWhom =
  /^(宠物|养?[猫狗][猫狗咪]?$|[喵汪]\S{1,2}$|仓鼠|兔[子兔]|鹦鹉|乌龟|毛孩子|孩子|子女|宝[宝贝]|小孩|[带养]?娃|育儿|母婴|亲子|结婚|婚礼|备婚|(汽车|爱车|私家车|养车|车辆)(?!.*交通)|(pets?|kids?|children|baby|cars?)$)/i

/** Beside the insurance of a car. */
const insuresPeople = /重疾|学平|惠民保|医保|(医疗|寿)险/

/** "婚礼" among them is no present. */
const ofWork = /^(兼职|副业|外快|摄影|跟拍)/

/** Payment apps sort purchases by themselves: "日用百货" may be anything. These categories tell more than theirs. */
const finer: [RegExp, RegExp][] = [
  [/百货|日用|网购|^购物|^其他/, /^(?!购物|社交|亲友)/],
  [/生鲜/, any('水果 零食')],
  [/食品|酒饮/, any('咖啡 水果 蔬菜 零食 餐饮 烟酒 日用')],
  [/餐饮|美食/, any('咖啡 零食 餐饮 水果 蔬菜 烟酒')],
  [/出行/, any('汽车')],
  [/教育|培训/, any('孩子 汽车 书籍')],
  [/医疗/, any('学习 宠物')],
  [/办公/, any('数码 学习 日用')],
  [/电器|数码/, any('医疗 娱乐 宠物 日用 维修')],
  [/家[居装]/, any('学习 零食 日用 住房 维修 礼金')],
  [/个护|美妆|护肤/, any('日用')],
  [/户外/, any('娱乐 汽车 交通')],
  [/旅游/, any('交通')],
  [/通讯/, any('数码')],
  [/住房|物业/, any('汽车')],
]

/** So do these of their own: "瑞幸" among "饮料" is coffee, and a mould among "烘焙" no cake. */
const finerOfOwn: typeof finer = [
  [/^饮[料品]/, any('咖啡')],
  [/^超市|grocer/i, any('蔬菜 水果 零食')],
  [/^(烘焙|茶叶|工具)$/, any('居家')],
  [/孩子.*老人|老人.*孩子/, any('长辈')],
  [/^(日用|生活)用?品/, any('宠物')],
  [/^住宿房租$/, any('旅行')],
  // Guests pay for no water there.
  [/^(客栈|民宿)/, any('住房 居家 日用 办公 维修 通讯')],
  [/^(礼金收入|人情(往来)?)$/, any('红包')],
  [/^工作室$/, any('通讯 快递 住房')],
  // What one's own wedding costs is no present.
  [/婚/, any('服饰 美容 零食 餐饮 娱乐 居家 日用 汽车 数码 其他')],
  // Pets are called after food, and need snacks, toys and insurances.
  [/^(\p{Script=Han}{2,3}|\S+保险)$/u, any('宠物')],
]

interface Owner {
  name: string
  /** What such a list is called, where the category's own words don't tell. */
  title?: RegExp
  needs: RegExp
  /** What a list of theirs has besides, under its own categories. */
  besides?: RegExp
}

/** In a list of what one has cost, "疫苗" and "罐头" are a pet's, and "保险" is a car's. */
const owners: Owner[] = [
  { name: '宠物', needs: any('医疗 零食 蔬菜 美容 日用 居家 数码 孩子 娱乐 服饰 购物') },
  { name: '汽车', needs: any('医疗 数码 维修 日用 购物 居家') },
  {
    name: '孩子',
    title: /宝宝|待产|外孙/,
    needs: any('宠物 运动 日用 居家 服饰 数码 零食 娱乐 购物'),
    besides: any('医疗 交通 学习'),
  },
  { name: '孩子', needs: any('宠物') },
  { name: '汽车', title: /学车|驾[校照]/, needs: any('学习 医疗 娱乐') },
  { name: '学习', title: /上学/, needs: any('旅行 住房') },
  // "设备检修" was why somebody has travelled.
  { name: '旅行', title: /差旅/, needs: any('维修 学习 办公 医疗 社交 娱乐 运动 数码') },
  {
    name: '长辈',
    title: /[寄打转汇]钱?(回家|给?(爸妈|父母|家里))/,
    needs: any('蔬菜 零食 水果 餐饮 日用 服饰 烟酒 居家 数码 办公 汽车 维修'),
  },
  { name: '长辈', title: /长辈/, needs: any('办公 居家 汽车 维修 孩子 日用 服饰') },
  { name: '医疗', title: /看病|住院/, needs: any('孩子 居家') },
  { name: '数码', title: /键盘|相机|电脑/, needs: any('居家 日用 水果 维修') },
  // A wedding's hotel cooks for the guests.
  { name: '餐饮', title: /结婚|婚礼|备婚/, needs: any('旅行') },
  {
    name: '礼金',
    title: /人情|随礼|礼[账簿]|送\S*礼/,
    needs: any('孩子 住房 烟酒 医疗 学习 社交 亲友 长辈 服饰 数码 日用 居家 零食 美容 娱乐'),
  },
  { name: '运动', title: /骑[行车]|单车|自行车/, needs: any('汽车 学习 居家 服饰') },
  { name: '运动', needs: any('学习') },
  { name: '居家', title: /菜[地园]/, needs: any('汽车 医疗 办公 蔬菜 住房 孩子 日用') },
]

/** The category of the book that each bill of a file belongs to. */
export function categoriesOf(all: Category[], bills: FileBill[]): (Category | undefined)[] {
  const told = bills.map((bill) => toldOf(all, bill))
  const isPlain = ({ flow_type, categories }: FileBill) => flow_type === 'expense' && categories.length === 0
  const isByHand = (bill: FileBill) => isPlain(bill) && bill.subject !== null
  const byHand = groupBy(
    bills.flatMap((bill, at) => (isByHand(bill) ? { ...bill, name: told[at]?.name ?? '' } : [])),
    ({ subject }) => subject ?? '',
  )
  const namesOf = (subject: string) => (byHand.get(subject) ?? []).map(({ name }) => name)
  const isNamed = (subject: string) => byHand.get(subject)?.some(({ hasName }) => hasName) === true
  // Their names tell nothing: "麻薯" is a cat, and "老捷达" a car.
  const named = new Map(
    Array.from(byHand.keys(), (subject) => [
      subject,
      owners.slice(0, 3).find((owner) => isAbout(owner, namesOf(subject), isNamed(subject) ? fewest : most)),
    ]),
  )
  // Where half of what somebody has got was earned, so was "教师节蛋糕".
  const incomes = bills.flatMap(({ flow_type }, at) => (flow_type === 'income' ? [told[at]?.name] : []))
  const earned = incomes.filter((name) => name === '兼职').length
  const isOfSales = earned > 1 && earned >= incomes.length / 2
  const subjects = new Map<string, Category | undefined>()
  const aboutOf = ({ flow_type, subject }: FileBill) => {
    if (!subject) return undefined
    const key = `${flow_type} ${subject}`
    if (!subjects.has(key)) {
      const about = categoryTold(all, flow_type, ['', ...subject.split(' ')])
      const isMeant =
        !about ||
        (!ofFriends.test(about.name) &&
          (!nicknames.test(about.name) ||
            ofPets.test(subject) ||
            shareOf(about.name, namesOf(subject)) >= fewest))
      subjects.set(key, isMeant ? about : undefined)
    }
    return subjects.get(key)
  }
  return bills.map((bill, at) => {
    const { flow_type, words, sent, isOfApp } = bill
    const subject = bill.subject ?? ''
    const about = aboutOf(bill)
    const isSold =
      isOfSales && flow_type === 'income' && !isOfApp && !words.some((text) => notSold.test(text))
    // "薛之谦门票" among "追星花费" is for no journey, but "汉庭" among "培训花费" is.
    const isVague =
      about &&
      !/^(交通|汽车)$/.test(about.name) &&
      (told[at]?.name === '购物' || (told[at]?.name === '旅行' && words.some((text) => text.includes('票'))))
    const category = isVague ? toldOf(all, { ...bill, words: [...words, subject] }) : told[at]
    const titled =
      owners.find(({ title }) => title?.test(subject)) ??
      owners.find(({ name, title }) => !title && name === about?.name)
    const whose =
      (isByHand(bill) && (named.get(subject) ?? titled)) ||
      ((isPlain(bill) || isOfApp) &&
        flow_type === 'expense' &&
        isOfPet(all, [...words, sent.party ?? '']) &&
        owners[0])
    const isOfPerson = whose && whose.name === '汽车' && words.some((text) => insuresPeople.test(text))
    const owner = whose && !isOfPerson && (!category || whose.needs.test(category.name)) ? whose.name : ''
    return (
      all.find(({ name, flow_type }) => name === owner && flow_type === 'expense') ??
      category ??
      about ??
      (isSold ? categoryTold(all, flow_type, ['兼职']) : undefined) ??
      categoryByWords(all, flow_type, [])
    )
  })
}

/** Friends are called "老猫". */
const isOfPet = (all: Category[], words: string[]) =>
  !words.some((text) => /转账|红包|群收款/.test(text)) &&
  words.some(
    (text) =>
      /[宠猫狗犬兽爪喵汪鸟鸽]|动物/.test(text) && categoryTold(all, 'expense', ['', text])?.name === '宠物',
  )

/** "夜猫子" is no cat, and "芝麻" may be anybody: the bills have to say so, too. */
const nicknames = any('宠物 汽车 餐饮 零食 蔬菜 水果 咖啡')
/** "狗狗花销" */
const ofPets = /宠物|[猫狗][猫狗咪]/
const fewest = 0.25
/** A household has pets and cars besides. */
const most = 0.6
/** "已还款" above a card's list is no loan. */
const ofFriends = any('亲友 社交')

const shareOf = (name: string, names: string[]) =>
  names.filter((other) => other === name).length / names.length

/** Some of them are clearly theirs, and nearly all others may be. */
function isAbout({ name, needs, besides }: Owner, names: string[], least: number): boolean {
  const own = shareOf(name, names)
  const isOther = (other: string) => !other || needs.test(other) || besides?.test(other)
  const others = names.filter(isOther).length / names.length
  return own * names.length >= 2 && own >= least && own + others >= 0.9
}

/** "住宿" among "交通" is no journey, "保险" there that of a car, and "年货" among "购物" mostly sweets. */
const aside = /(?<=(^|\s)(住宿|门票|保险|化妆饰品|年货) )((出行)?交通|出行|居家|家居|购物|衣服饰品)(?=\s|$)/

/** Alipay's, which a screenshot shows below each purchase. */
const shownKind =
  /(?:^|\s)(餐饮美食|服饰装扮|日用百货|家居家装|数码电器|运动户外|美容美发|母婴亲子|宠物生活|交通出行|爱车养车|住房物业|酒店旅游|教育培训|医疗健康|公益捐赠)(?=\s|$)/

const asAbove = /^((社交|学习|服饰) (餐饮|娱乐|运动|数码)|(餐饮|运动) 交通)$/

/** "聚会" among "餐饮" is a meal, "舞蹈" among "娱乐" no lesson, and "Subway" among "Transport" no sandwich. */
function categoryAbove(all: Category[], flowType: Kind, [first = '', parent = '']: string[]) {
  // Where an app has it, most is eaten.
  if (!parent || first === '腐败聚会') return undefined
  const above = categoryTold(all, flowType, ['', parent])
  return above && asAbove.test(`${categoryTold(all, flowType, ['', first])?.name} ${above.name}`)
    ? above
    : undefined
}

/** That of a payment on a screenshot, by what stands beside and below its name. */
export function categoryOnScreen(
  all: Category[],
  { flow_type, category, name, lines }: Record<'category' | 'name' | 'lines', string> & { flow_type: Kind },
): Category | undefined {
  const [, kind] = (flow_type === 'expense' && !category && shownKind.exec(lines)) || []
  // "一卡通6621" is a bank's.
  const words = [name, lines.replace(kind ?? '', '')].map((text) => text.replace(/一卡通\s?[(（]?\d{4}/g, ''))
  const told =
    kind &&
    toldOf(all, {
      flow_type,
      categories: [kind],
      isOfApp: true,
      words,
    })
  return told || categoryByWords(all, flow_type, [category, ...words])
}

function toldOf(
  all: Category[],
  bill: Pick<FileBill, 'flow_type' | 'categories' | 'isOfApp' | 'words'>,
): Category | undefined {
  const { flow_type, categories, words, isOfApp } = bill
  if (words.some((text) => aside.test(text)))
    return categoryTold(all, flow_type, ['', ...words.map((text) => text.replace(aside, ''))])
  const [first = '', ...others] = categories
  const forWhom = flow_type === 'income' ? ofWork : ofWhom
  const whose = (others.find((name) => forWhom.test(name)) ?? first).replace(
    /^(宝贝|保姆|阿姨|子女教育)$/,
    '孩子',
  )
  const above = isOfApp ? undefined : categoryAbove(all, flow_type, categories)
  if (above) return above
  const category = categoryTold(all, flow_type, [whose, first, ...others, ...words])
  const isOwn = first !== '购物' && all.some(({ name }) => name === first)
  const [, telling] = (!isOwn && (isOfApp ? finer : finerOfOwn).find(([form]) => form.test(first))) || []
  // It tells a restaurant from a market.
  const place = isOfApp && first === '餐饮美食' ? [first] : []
  const thing = telling && categoryTold(all, flow_type, ['', ...words, ...place])
  const isOfBook = thing && thing.name !== '其他' && !(thing.name in categoryWords)
  return thing && (telling.test(thing.name) || isOfBook) ? thing : category
}
