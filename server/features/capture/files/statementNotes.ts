import { withoutCarrier } from '../carriers'
import { namesNothing } from '../names'
import { headOf } from './plainHeads'

/** A bank tells what is left each time, or when it has booked a payment, and whom the money went to. */
const isOfBank = [/余额|结余|结存|剩余金额|^(记账|入账)日/, /^(交易(?!分类)|业务|摘要)|对[方手]|户名|^收付/]

const isSummary = /^((交易|业务)?摘要(信息|描述|说明|内容)?|(交易|业务)名称)$/
/** Elsewhere they tell a category, or what was bought. */
const others: [RegExp, string][] = [
  [/^((交易|业务)类别|(记账|账务)?(类别|种类))$/, '业务类型'],
  [/^(受理渠道|(交易)?渠道名称)$/, '渠道'],
]
const isNote =
  /^(?!.*(摘要.|商户|商家|场所)).*(附言|用途|附加信息|附[注记]|留言|说明|描述|详情|备注)|^客户摘要$/
const isPlace = /^(?!.*附言).*(商户|商家|场所|^交易地点)/
const isWhom = /^(交易)?对[方手]$/

const isOffice = /[分支]行$|营业部$|^ATM|^[\d*\s/-]*$/

/** "微信支付" tells nothing, "微信支付-老街口早点铺" does. */
const isTold = (text: string) => !isOffice.test(text) && !namesNothing(withoutCarrier(text))

/**
 * Banks have up to five columns for words, and fill one or another of them for each payment. What tells something comes
 * into the first ones.
 */
export function withNotesFirst([head = [], ...rows]: string[][]): string[][] {
  const heads = head.map(headOf)
  if (!isOfBank.every((form) => heads.some((name) => form.test(name)))) return [head, ...rows]
  const placesOf = (form: RegExp) => heads.flatMap((name, place) => (form.test(name) ? [place] : []))
  const [summary = -1, ...summaries] = placesOf(isSummary)
  const shops = placesOf(isPlace)
  const notes = [...placesOf(isNote), ...shops.slice(1), ...summaries]
  const isRemark = notes.length === 1 && /^备注(信息)?$/.test(heads[notes[0] ?? -1] ?? '')
  const calledAt = (name: string, place: number) => {
    if (place === summary || (summary < 0 && /^(记账|账务)?(类别|种类)$/.test(name))) return '摘要'
    if (notes.includes(place)) return (isRemark ? ['备注'] : ['附言', '备注'])[notes.indexOf(place)] ?? ''
    if (shops.length > 0 && isWhom.test(name)) return '对方户名'
    return others.find(([form]) => form.test(name))?.[1]
  }
  return [
    head.map((name, place) => calledAt(heads[place] ?? '', place) ?? name),
    ...rows.map((row) => {
      const texts = notes.map((place) => row[place] ?? '')
      const sorted = [...texts.filter(isTold), ...texts.filter((text) => !isTold(text))]
      return row.map((cell, place) => sorted[notes.indexOf(place)] ?? cell)
    }),
  ]
}
