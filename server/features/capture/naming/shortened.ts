import { knowsThing } from '../../category/categoryByWords'
import { appOf, tells, withoutKind } from '../names'

/** As much as a row shows well: what other apps write about a payment is rarely worth more. */
export const longestName = 10
const narrow = /[\u0020-\u02af]/
const longestText = 100
const lastDash = /[\s\-－:：]+$/

/** "【工作日】", "为138****2211", "云A***62", "等3件商品", a day in a name, and "有限公司" tell nobody what a payment was. */
const untold =
  /(?<=.{2}有限(责任)?公司).{2,20}(分公司|分店|营业部)$|(?<=.{2})((外卖)?订单|第[一二三四]季度|\s?[(（]?第\d+期?\/共?\d+期.*)$|[-－—](商户)?订?单(编?号)?[:：]?[a-z]{0,3}\d{6,}$|等?共?\d+件(商品|宝贝)$|等\d+件$|(?<=.{3})等$|^发给“|(?<=^发给“.{1,40})”$|(?<!\d)20\d{2}年?[春夏秋冬]{0,2}[季装]?新[款品]|[(（]中国[)）]\p{Script=Han}*公司$|(?<=公积金)管理中心$|(医学院)?附属(?=第.{1,2}医院)|(?<=第.)附属(?=医院)|(?<=店[)）]).+|(?<!\d)1\d{10}(?!\d)|^【[^】]{1,9}】(?=.)|^(价格保护|价保)[-－—:：]|(?<=花呗)20\d{2}年\d{1,2}月账单|^(20\d{2}[-—/]?){1,2}学年度?(?=.{2})|[-－—]20\d{2}[.年]\d{1,2}([.月]\d{1,2}日?|月)(份?账单)?|(为|[户卡账尾]号)?[:：]?(?<!\d)\d{1,20}\*{2,}\d*|(有限责任|股份有限|有限|分)公司|(\s|(?<=\p{Script=Han}))CHN$|\p{Script=Han}[A-Z][A-Z\d]*\*+[A-Z\d]*(?=.)/gu
/** "武汉市江汉区" before a registered name, and the university before "协和医院". */
const region =
  /^((\p{Script=Han}{2,3})\s(?=\2)|\p{Script=Han}{2,3}市\p{Script=Han}{1,3}[区县](?=\p{Script=Han}{3})|\p{Script=Han}{2,20}附属(?!第)(?=\p{Script=Han}{2,9}医院))/u

/** Two letters are as wide as one Chinese sign. */
const widthOf = (sign: string) => (narrow.test(sign) ? 0.5 : 1)

export const fits = (name: string) =>
  [...name].reduce((width, sign) => width + widthOf(sign), 0) <= longestName

/** What a company does stands behind its own name. */
const trade =
  /(?<=.{4})(集团|连锁|商店|中心|管理|服务|发展|产业|文化|传[媒播]|创意|科技|技术|信息|网络|商务|电子|[商贸]贸|贸易|实业|投资|销售|开发|用品|食品)$/
const withoutTrade = (name: string): string =>
  fits(name) || !trade.test(name) ? name : withoutTrade(name.replace(trade, ''))

/** What a bill's row shows of a name. */
export function shortened(name: string): string {
  const app = appOf(name)
  if (app) return app
  let width = 0
  const text = name.slice(0, longestText)
  const told = withoutKind(text.replace(untold, '').replace(region, ''))
  const whole = withoutTrade(told.replace(lastDash, '')) || text
  const shown = [...whole]
    .filter((sign) => {
      width += widthOf(sign)
      return width <= longestName
    })
    .join('')
  if (shown.length === whole.length) return shown.trim()
  // "4月工资" behind the whole name of whoever pays it.
  const [, payer = '', thing = ''] = /^(\S{5,}) (\S+)$/.exec(whole) ?? []
  if (tells(thing) && !knowsThing(payer) && knowsThing(thing)) return shortened(thing)
  // "李小明 还上次垫的机票" has no room for both.
  const [, first = ''] = /^(.+)\s\p{Script=Han}{2,8}$/u.exec(whole) ?? []
  if (tells(first) && shown.length > first.length) return shortened(first)
  // "Groceries at Carrefour"
  const [, shop] = /^[a-z][a-z ]{2,40} (?:at|from) (\S.*)$/i.exec(whole) ?? []
  if (shop) return shortened(shop)
  // What is left of a word, a size or a branch, or a single sign of what follows, tells nothing.
  const isInWord = /^[a-z\d]/i.test(whole.slice(shown.length))
  const words = isInWord ? shown.replace(/(?<=[^a-z\d.])[a-z\d.]+$/i, '') : shown
  const [, shopAlone = ''] = /^(.+)[-－—–]\p{Script=Han}{1,3}$/u.exec(words) ?? []
  if (tells(shopAlone) && /^\p{Script=Han}/u.test(whole.slice(shown.length))) return shortened(shopAlone)
  return words
    .replace(/(?<=.)([(（][^)）]*|\s(\d\S*|\S)|[，。；！](\S?)|\d+\p{Script=Han}?[*x×]\d*)$/u, '')
    .replace(lastDash, '')
    .trim()
}
