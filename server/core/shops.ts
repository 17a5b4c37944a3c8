import { readFileSync } from 'node:fs'

/** "餐饮: 鼎泰丰 达美乐": who sells or makes what, and what else words alone don't tell. No bill is called by it. */
const lists = readFileSync(new URL('shops.txt', import.meta.url), 'utf8')
  .trim()
  .split('\n')

const categoryOfShop = new Map(
  lists.flatMap((list) => {
    const [category = '', shops = ''] = list.split(': ')
    return shops.split(' ').map((shop): [string, string] => [shop.replaceAll('_', ' '), category])
  }),
)

const longest = Math.max(...Array.from(categoryOfShop.keys(), ({ length }) => length))
const beginnings = new Set(Array.from(categoryOfShop.keys(), (shop) => shop.slice(0, 2)))

/** What stands farther behind tells nothing. */
const longestText = 100

const isLatin = (sign: string) => /[a-z\d]/.test(sign)
const isLetter = (sign: string) => /[\p{L}\d]/u.test(sign)

/** Two signs are found in many words, and Latin ones in others. */
const standsAlone = (shop: string, before: string, behind: string) =>
  (!isLatin(shop.charAt(0)) || !isLatin(before)) &&
  (!isLatin(shop.slice(-1)) || !isLatin(behind)) &&
  (shop.length > 2 || (!isLetter(before) && (!isLetter(behind) || /[官旗专店牌]/.test(behind))))

interface Shop {
  name: string
  category: string
  place: number
}

/** The one with the longest name. */
export function shopIn(text: string): Shop | undefined {
  const lower = text.slice(0, longestText).toLowerCase()
  let best: Shop | undefined
  for (let place = 0; place < lower.length; place += 1) {
    if (!beginnings.has(lower.slice(place, place + 2))) continue
    for (
      let end = Math.min(lower.length, place + longest);
      end > place + (best?.name.length ?? 1);
      end -= 1
    ) {
      const name = lower.slice(place, end)
      const category = categoryOfShop.get(name)
      if (!category || !standsAlone(name, lower.charAt(place - 1), lower.charAt(end))) continue
      best = { name, category, place }
      break
    }
  }
  return best
}
