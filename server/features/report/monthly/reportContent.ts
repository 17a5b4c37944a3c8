import { groupBy } from '../../../../shared/groupBy'
import { figuresOf } from '../../bill/shownBill'
import type { BillGroup } from './store'
import { countOf, shortened, weighWords, wordCloudOf } from './words'

/** Of those who have more bills in the category than their partner. */
const titles: Record<string, string> = {
  餐饮: '干饭先锋',
  交通: '城市漫游者',
  咖啡: '咖啡续命王',
  奶茶: '奶茶鉴赏家',
  购物: '购物车清空员',
  娱乐: '快乐制造机',
  水果: '水果自由人',
  蔬菜: '菜市场常客',
  运动: '活力永动机',
  住房: '小家守护者',
  攒钱: '存钱小能手',
  工资: '搬砖之星',
}

/** The app adds them up as the first three. */
const shownCategories = 3
/** So often the same is written by hand before a rule is worth it. */
const oftenEnough = 4

const countsOf = (groups: BillGroup[], keyOf: (group: BillGroup) => string) =>
  new Map([...groupBy(groups, keyOf)].map(([key, some]) => [key, countOf(some)]))

/** None when nobody wrote any. */
function commonRemark(groups: BillGroup[]): { text: string; count: number } | undefined {
  const counts = countsOf(groups, ({ remark }) => remark)
  counts.delete('')
  const [first] = [...counts].sort(([, one], [, other]) => other - one)
  return first && { text: shortened(first[0]), count: first[1] }
}

/** What sets one of the two apart from the other. */
function portraitOf(groups: BillGroup[], person: number, other: number) {
  const own = groups.filter(({ owner_id }) => owner_id === person)
  const theirs = countsOf(
    groups.filter(({ owner_id }) => owner_id === other),
    ({ category_name }) => category_name,
  )
  const lead = ([category, count]: [string, number]) => count - (theirs.get(category) ?? 0)
  const categories = [...countsOf(own, ({ category_name }) => category_name)]
  const [favourite] = categories.sort((one, other) => lead(other) - lead(one))
  if (!favourite) return { title: '默默支持者', features: [] }
  const [category, count] = favourite
  const remark = commonRemark(own)
  const deposits = countOf(own.filter(({ flow_type }) => flow_type === 'store'))
  return {
    title: titles[category] ?? `${category}达人`,
    features: [
      `这个月记了${count}笔${category}`,
      ...(remark ? [`“${remark.text}”出现了${remark.count}次`] : []),
      ...(deposits > 0 ? [`攒了${deposits}次钱，离目标又近一步`] : []),
    ],
  }
}

function adviceOn(share: number, hasBudget: boolean): string {
  if (share >= 40)
    return `是这个月最大的一块开销，${hasBudget ? '花之前先看一眼预算' : '给它定个预算'}会更安心。`
  return share >= 15 ? '比重不小，下个月可以多留意一点。' : '花得很克制，继续保持！'
}

function categoriesOf(expenses: BillGroup[], hasBudget: boolean) {
  const spent = figuresOf(expenses).expense
  return [...groupBy(expenses, ({ category_name }) => category_name)]
    .map(([name, groups]) => {
      const { expense: amount } = figuresOf(groups)
      const proportion = spent && Math.round((amount / spent) * 10_000) / 100
      const remark = commonRemark(groups)
      return {
        amount,
        amount_type_icon: groups[0]?.category_icon ?? '',
        amount_type_name: name,
        count: countOf(groups),
        proportion,
        environment_desc: remark
          ? `最常见的是“${remark.text}”，一共${remark.count}笔。`
          : '多是随手记下的日常开销，没有特别的备注。',
        expense_desc: `占本月支出的${proportion}%，${adviceOn(proportion, hasBudget)}`,
      }
    })
    .sort((one, other) => other.amount - one.amount)
    .slice(0, shownCategories)
}

function actionsOf(
  expenses: BillGroup[],
  largestCategory: string | undefined,
  { firstDay, hasBudget }: ReportedMonth,
) {
  const remark = commonRemark(expenses)
  const budget = {
    ...(hasBudget
      ? {
          title: '常看看预算还剩多少',
          desc: `这个月${largestCategory}花得最多，花之前看一眼预算，心里更有数。`,
          button: '看预算',
        }
      : {
          title: '给支出定个预算',
          desc: `这个月${largestCategory}花得最多，提前定好预算，花钱更有数。`,
          button: '去设置',
        }),
    route: '/bill/month_budget',
  }
  const rule = {
    title: '让固定开销自己记账',
    desc: `“${remark?.text}”这个月记了${remark?.count}次，定时记账可以代劳。`,
    button: '去看看',
    route: '/timer_bill',
  }
  const calendar = {
    title: '看看哪天花得最多',
    desc: '打开日历，一眼找到开销最大的那几天。',
    button: '看日历',
    route: `/report/calendar?flowType=1&start=${firstDay}`,
  }
  return [
    ...(largestCategory ? [budget] : []),
    ...(remark && remark.count >= oftenEnough ? [rule] : []),
    calendar,
  ]
}

interface ReportedMonth {
  firstDay: string
  /** Somebody has set one for the month. */
  hasBudget: boolean
}

/** What a month's bills say, by fixed rules. "self" is the owner of the report. */
export function reportContent(groups: BillGroup[], owner: number, partner: number, month: ReportedMonth) {
  const expenses = groups.filter(({ flow_type }) => flow_type === 'expense')
  const { income, expense } = figuresOf(groups)
  const [self, other] = [portraitOf(groups, owner, partner), portraitOf(groups, partner, owner)]
  const detail = categoriesOf(expenses, month.hasBudget)
  const largestCategory = detail[0]?.amount_type_name
  return {
    income,
    expense,
    part_1: {
      flow_count: countOf(groups),
      self_title: self.title,
      other_title: other.title,
      self_features: self.features,
      other_features: other.features,
      word_cloud: wordCloudOf(weighWords(groups), countOf(groups)),
    },
    part_2: { desc: largestCategory ? `${largestCategory}占了大头` : '这个月没有支出', detail },
    part_3: actionsOf(expenses, largestCategory, month),
  }
}
export type ReportContent = ReturnType<typeof reportContent>
