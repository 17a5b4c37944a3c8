import { enumeration, type MemberOf } from '../enumeration'
import { lenient, memberOr, record, type ValueOf } from '../record'

/** How much a new version matters. */
export const UpgradeType = enumeration('UpgradeType', {
  /** Nothing else can be done before. */
  force: { value: 'force' },
  optional: { value: 'optional' },
  ignore: { value: 'ignore' },
  /** Offered only to somebody who asks. */
  none: { value: 'none' },
})
export type UpgradeType = MemberOf<typeof UpgradeType>

/** Where an upgrade leads. */
export const LinkType = enumeration('LinkType', {
  h5: { value: 'h5' },
  download: { value: 'download' },
  appStore: { value: 'appstore' },
})
export type LinkType = MemberOf<typeof LinkType>

/** A new version of the app. */
export const UpgradeModel = record({
  id: lenient.text,
  title: lenient.text,
  content: lenient.text,
  /** Of the download, a web page or the app store. */
  android_link: lenient.text,
  pop_windows: memberOr<UpgradeType>(UpgradeType.members, UpgradeType.none),
  banner_link: lenient.text,
  /** Hexadecimal: alpha, red, green, blue. */
  button_color: lenient.text,
  text_color: lenient.text,
  progress_color: lenient.text,
  version: lenient.text,
  android_link_type: memberOr<LinkType>(LinkType.members, LinkType.download),
})
export type UpgradeModel = ValueOf<typeof UpgradeModel>
