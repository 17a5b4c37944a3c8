import { knowsThing } from '../../category/categoryByWords'
import { fits } from './width'
import { type Word, wordsIn } from './wordsIn'

/** "UNIQLO" of "UNIQLO 武汉国际广场", which "优衣库" says, but not "ETC" of "ETC通行费" */
const latinName = /^[A-Z]{3,}\s?([-－—]\s?)?(?=\p{Script=Han})/u
const isShop = (word: Word | undefined) => word?.kind === 'shop'
const isWhere = (text: string) => wordsIn(text)[0]?.kind === 'place' || /^小程序/.test(text)

/** "成都燃气费" of "成都燃气" and "燃气费", but no "捷停车费" */
function joinedWhereAlike(seller: string, sold: string): string {
  for (const { from } of wordsIn(seller)) {
    const end = seller.slice(from)
    if (from > 1 && end.length > 1 && sold.startsWith(end) && !/^[+＋]/.test(sold.slice(end.length)))
      return seller + sold.slice(end.length)
  }
  return ''
}

/** What a shop and its goods tell together, where one of them says again what the other does. */
export function toldOnce(seller: string, sold: string): string {
  const joined = joinedWhereAlike(seller, sold)
  if (joined && fits(joined)) return joined
  const [first] = wordsIn(seller)
  const [firstSold, nextSold] = wordsIn(sold)
  const begin = seller.slice(0, 2)
  if (sold.startsWith(begin)) {
    // "建新园（宝善街店）" beside "建新园过桥米线"
    if (seller.startsWith(sold.replace(/[(（].*/, ''))) return seller
    // "婚礼电子请柬" may be anybody's, and not that of "婚礼纪".
    const isAnybodys = firstSold?.text === begin && !isShop(firstSold) && nextSold?.kind === 'thing'
    // "街电充电宝租借" beside "街电科技", and "南宁地铁" beside "南宁市轨道交通"
    return isAnybodys || (first?.kind === 'place' && !knowsThing(sold)) ? '' : sold
  }
  // "苏州山姆店" beside "山姆会员商店"
  if (sold.includes(begin) && /(店|商场)$/.test(sold)) return sold
  // "中石化加油" beside "中国石化", and "瑞幸咖啡-生椰拿铁" beside "Luckin Coffee"
  const isCalledSo = seller.includes(firstSold?.text.slice(-2) ?? '') || !/\p{Script=Han}/u.test(seller)
  if (isShop(firstSold) && isCalledSo) return sold
  const isKnown = isShop(first) || first?.kind === 'maker'
  const [latin = ''] = (isKnown && latinName.exec(sold)) || []
  const rest = sold.slice(latin.length)
  if (!latin || !(/[-－—]/.test(latin) || isWhere(rest))) return ''
  return rest === '小程序' ? seller : `${seller} ${rest}`
}
