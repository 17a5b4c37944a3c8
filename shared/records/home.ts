import { enumeration } from '../enumeration'
import { lenient, optionalListOf, record, type ValueOf } from '../record'

/** How the tag of a shortcut looks: words, or a number. */
export const FeatureInfoTagStyle = enumeration('FeatureInfoTagStyle', {
  tag: { value: 'tag' },
  dot: { value: 'dot' },
})

/** A shortcut of the home page. */
export const FeatureEntryModel = record({
  id: lenient.int,
  name: lenient.text,
  icon: lenient.text,
  /** A web page; it comes before the route. */
  link: lenient.text,
  route: lenient.text,
  tag: lenient.text,
  tracking_name: lenient.text,
  /** 1: the tag goes with the first tap. */
  tag_disappear: lenient.int,
  is_show: lenient.flag,
  /** The value of a `FeatureInfoTagStyle`. */
  tag_style: lenient.text,
})
export type FeatureEntryModel = ValueOf<typeof FeatureEntryModel>

export const FeatureEntryListModel = record({ list: optionalListOf(FeatureEntryModel) })
export type FeatureEntryListModel = ValueOf<typeof FeatureEntryListModel>

/** A picture on the classic home page that leads somewhere. */
export const HomeBannerModel = record({
  name: lenient.text,
  image: lenient.text,
  /** A web page; it comes before the route. */
  url: lenient.text,
  id: lenient.int,
  route: lenient.text,
  is_report: lenient.flag,
})
export type HomeBannerModel = ValueOf<typeof HomeBannerModel>

/** A coupon of somebody else's shop; its links open outside the app. */
export const CouponModel = record({
  name: lenient.text,
  image: lenient.text,
  description: lenient.text,
  ios_link: lenient.text,
  android_link: lenient.text,
  /** Of the shop's own app; it comes before the web page. */
  schema: lenient.text,
  start_time: lenient.text,
  end_time: lenient.text,
})
export type CouponModel = ValueOf<typeof CouponModel>
