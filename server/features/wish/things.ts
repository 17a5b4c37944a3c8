import type { WishItemModel, WishItemPageModel } from '../../../shared/records/plan'
import { shownAddress } from '../../core/addresses'

/** Name, picture and measure word. */
type Thing = [name: string, icon: string, quantifier: string]

/** What people save for, by cents of one period and person. Every name stands here once. */
const pages: { from: number; to: number; free?: true; things: Thing[] }[] = [
  {
    from: 0,
    to: 500,
    things: [
      ['棒棒糖', 'lollipop', '根'],
      ['鸡蛋', 'egg', '个'],
      ['橘子', 'tangerine', '个'],
      ['面包', 'bread', '片'],
      ['牛奶', 'glass-of-milk', '杯'],
      ['香蕉', 'banana', '根'],
    ],
  },
  {
    from: 500,
    to: 1500,
    things: [
      ['奶茶', 'bubble-tea', '杯'],
      ['冰淇淋', 'soft-ice-cream', '支'],
      ['甜甜圈', 'doughnut', '个'],
      ['牛角包', 'croissant', '个'],
      ['饭团', 'rice-ball', '个'],
      ['薯条', 'french-fries', '份'],
    ],
  },
  {
    from: 1500,
    to: 4000,
    things: [
      ['咖啡', 'coffee', '杯'],
      ['汉堡', 'hamburger', '个'],
      ['小蛋糕', 'shortcake', '块'],
      ['爆米花', 'popcorn', '桶'],
      ['三明治', 'sandwich', '个'],
      ['饺子', 'dumpling', '份'],
    ],
  },
  {
    from: 4000,
    to: 10_000,
    things: [
      ['披萨', 'pizza', '份'],
      ['电影', 'clapper-board', '场'],
      ['鲜花', 'bouquet', '束'],
      ['火锅', 'pot-of-food', '顿'],
      ['寿司', 'sushi', '份'],
      ['鸡尾酒', 'cocktail-glass', '杯'],
    ],
  },
  {
    from: 10_000,
    to: 50_000,
    things: [
      ['生日蛋糕', 'birthday-cake', '个'],
      ['跑鞋', 'running-shoe', '双'],
      ['耳机', 'headphone', '副'],
      ['围巾', 'scarf', '条'],
      ['玩具熊', 'teddy-bear', '只'],
      ['演出票', 'performing-arts', '张'],
    ],
  },
  {
    from: 0,
    to: 0,
    free: true,
    things: [
      ['爱心', 'red-heart', '颗'],
      ['星星', 'star', '颗'],
      ['气球', 'balloon', '个'],
      ['礼物', 'wrapped-gift', '份'],
      ['宝石', 'gem-stone', '颗'],
      ['红包', 'red-packet', '个'],
    ],
  },
  {
    from: 50_000,
    to: Number.MAX_SAFE_INTEGER,
    things: [
      ['相机', 'camera', '台'],
      ['手机', 'mobile-phone', '部'],
      ['行李箱', 'luggage', '个'],
      ['手表', 'watch', '块'],
      ['自行车', 'bicycle', '辆'],
      ['戒指', 'ring', '枚'],
    ],
  },
]

/** For a plan that is about no thing in particular. */
const coin = '/fenmo/wish/item/cqfs_jb_img_200@3x.png'

const thingsByName = new Map(pages.flatMap(({ things }) => things.map((thing) => [thing[0], thing])))

export const isThing = (name: string) => thingsByName.has(name)

export function shownThing(name: string, origin: string): WishItemModel {
  const [, icon, quantifier = ''] = thingsByName.get(name) ?? []
  const url = shownAddress(icon ? `/icons/${icon}.svg` : coin, origin)
  return { name, url, self_url: url, other_url: url, quantifier }
}

export const shownThingPages = (origin: string): WishItemPageModel[] =>
  pages.map(({ from, to, free = false, things }) => {
    const list = things.map(([name]) => shownThing(name, origin))
    return { from, to, free, list }
  })
