import { z } from 'zod'
import { haveOwnIds } from './haveOwnIds'

const id = z.int().positive()
const text = z.string().default('')
const needed = z.string().min(1)
const flag = (value: boolean) => z.boolean().default(value)
const address = z.union([z.literal(''), z.url({ protocol: /^https?$/ })]).default('')

const leadsNowhere = 'a web address or a route'

/** The shortcuts of the home page. Pictures are files of the folder "icons". */
export const features = z
  .array(
    z
      .strictObject({
        id,
        name: needed,
        icon: needed,
        /** Of a web page; it comes before the route. */
        link: address,
        route: text,
        tag: text,
        /** "tag" for words, "dot" for a number. */
        tag_style: text,
        /** 1: the tag goes with the first tap. */
        tag_disappear: z.int().default(0),
        tracking_name: needed,
        is_show: flag(true),
      })
      .refine(({ link, route }) => link || route, leadsNowhere),
  )
  .refine(haveOwnIds, 'each id once')

/** The pictures that take turns on the classic home page. */
export const banners = z
  .array(
    z
      .strictObject({ id, name: needed, image: needed, url: address, route: text, is_report: flag(false) })
      .refine(({ url, route }) => url || route, leadsNowhere),
  )
  .refine(haveOwnIds, 'each id once')

/** What the page "外卖红包天天领" lists. The app behind the link of its scheme comes before the web page. */
export const coupons = z.array(
  z
    .strictObject({
      name: needed,
      image: needed,
      description: text,
      schema: text,
      android_link: address,
      ios_link: address,
      start_time: text,
      end_time: text,
    })
    .refine(({ schema, android_link }) => schema || android_link, 'an address to open'),
)

const shown = [
  { id: 2, name: '预算管理', icon: 'bullseye.svg', route: '/bill/month_budget', tracking_name: 'budget_ck' },
  { id: 3, name: '本月总览', icon: 'bar-chart.svg', route: '/bill/month_detail', tracking_name: 'month_ck' },
  { id: 4, name: '资产管理', icon: 'money-bag.svg', route: '/asset', tracking_name: 'asset_ck' },
  { id: 5, name: '定时记账', icon: 'alarm-clock.svg', route: '/timer_bill', tracking_name: 'timer_bill_ck' },
  { id: 6, name: '助手任务', icon: 'robot.svg', route: '/assistant', tracking_name: 'assistant_ck' },
  {
    id: 10,
    name: '福利中心',
    icon: 'wrapped-gift.svg',
    route: '/welfare_center',
    tracking_name: 'welfare_ck',
  },
  {
    id: 11,
    name: '习惯养成挑战',
    icon: 'calendar.svg',
    route: '/habit_challenge',
    tracking_name: 'habit_challenge_ck',
  },
  {
    id: 12,
    name: 'AI记账',
    icon: 'butler/head.svg',
    route: '/butler/butler_v2',
    tracking_name: 'ai_bill_ck',
  },
  {
    id: 13,
    name: '钱包状态',
    icon: 'journal/full-woman.svg',
    route: '/journals_calendar',
    tracking_name: 'wallet_status_ck',
  },
  {
    id: 1,
    name: '懒人记账',
    icon: 'camera.svg',
    route: '/home/multiple',
    tracking_name: 'lazy_bill_ck',
  },
]
export const shippedFeatures = features.parse(shown)

export const shippedBanners = banners.parse([
  { id: 1, name: '给这个月定个预算', image: 'banner/budget.svg', route: '/bill/month_budget' },
  { id: 2, name: '每月的账单自动记', image: 'banner/scheduled.svg', route: '/timer_bill' },
])
