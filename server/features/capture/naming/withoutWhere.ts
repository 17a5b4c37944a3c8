import { namesNothing, tells } from '../names'
import type { Told, ToldRow } from './clues'
import { isNobody, isOfAnySeller, isSeller } from './sellers'
import { isLastOfBranch, isOfShop } from './withoutBranch'
import { wordsIn } from './wordsIn'

/* At which counter, in which branch and between which stations somebody has paid, beside whom it went to. */

/** "自助缴费机", "3号收费窗口" and "手机银行客户端" */
const counter =
  /^(\d{1,3}号?)?(自助|自动|智能|便民|人工|门诊|住院|停车场?|车站)*((缴费|收费|挂号|[存取]+款|售票|柜员|结算|圈存|查询|服务|一体|加油)机|自助(收银|点餐|充值|结账)?机|pos(机|终端)|(扫码|自助|服务)终端|(缴费|收费|收银|挂号|售票|结算|服务|业务)(窗口?|处|台|柜台?)|窗口|网点(柜[台面])?|(手机银行|网上银行|网银|手机|云闪付|微信|支付宝)?(客户端|app)|网银端)\d{0,3}号?(机|台|窗口)?(缴费|收费|充值|付款)?$/iu

/** "中华南路店" of "中华南路店扫码点餐" */
const branch =
  /^(\p{Script=Han}{2,6}?)(?<!旗舰|专[卖营门]|企业|体验|便利|免税|精品|实体|折扣|小卖|寄卖|二手|网)[总分]?店(?!面(?![包条粉])|[铺里主员长])[-－—·\s]*/u
const order =
  /扫码|自助|小程序|门店|取[餐件]号\S*|外卖|[a-z]?\d{1,3}号?桌|桌号\S*|点餐|购物|消费|收[款银]|付款|结账|[点买埋下订]?单/gi

/** "镜湖中心-黄酒小镇" of "绍兴地铁1号线 镜湖中心-黄酒小镇" */
const ride =
  /(?<=号线)\s*\p{Script=Han}[\p{Script=Han}\d]{1,11}\s?([-－—→~]+|[至到])\s?\p{Script=Han}[\p{Script=Han}\d]{1,11}$/u

function withoutOwnBranch(text: string, seller: string): string {
  const [whole = '', name = ''] = branch.exec(text) ?? []
  // "友谊商店" is no branch.
  const isShop =
    text.startsWith(seller.slice(0, 2)) ||
    !isLastOfBranch.test(wordsIn(`${name}店`).at(-1)?.text ?? '') ||
    wordsIn(name).some((word) => isOfShop(word) || word.kind === 'service')
  const rest = text.slice(whole.length)
  return isShop || !whole ? text : isOfAnySeller(rest.replace(order, '')) ? '' : rest
}

/** Where it was tells nothing of what was paid for. */
export function withoutWhere(row: ToldRow): ToldRow {
  if (row.writer === 'book') return row
  const seller = row.texts.find(
    (told) => isSeller(told.column) && tells(told.text) && !counter.test(told.text) && !isNobody(told),
  )
  const isRide = row.texts.some(({ text }) => /地铁|轨道|轻轨|交通|乘车/.test(text))
  const isTold = row.texts.some(({ text }) => !counter.test(text) && !namesNothing(text))
  const texts = row.texts.flatMap((told): Told[] => {
    if (isTold && counter.test(told.text)) return []
    if (isSeller(told.column)) return [told]
    const text = isRide ? told.text.replace(ride, '') : told.text
    const rest = seller && told.column === 'goods' ? withoutOwnBranch(text, seller.text) : text
    return rest ? [{ ...told, text: rest }] : []
  })
  return { ...row, texts }
}
