import { knowsThing } from '../../category/categoryByWords'
import { tells } from '../names'
import { wordsIn } from '../naming/wordsIn'
import { isInstalment, isOfHome, isRefund } from '../payments'
import type { Kind } from './filePayment'
import { kindNamed, neither } from './kinds'

/* What a file or a sheet is called tells what its payments were for. */

/** "水费" of "2026年水费缴费记录.xls" or "水表读数" */
export const thingsIn = (title: string) =>
  (title.replace(/\d+[年月日]?/g, ' ').match(/\p{Script=Han}+/gu) ?? []).map((word) =>
    word
      .replace(
        /(缴费|支付|消费|交易|充值)?([度升读]数|(?<=加油|充电)量|记录|明细|账单|清单|流水|统计|导出|登记|(孩子|学[员生])?名单|表|记?账[本簿]|(?<=..)记?账|日期|时间)+$/,
        '',
      )
      .replace(/^[水电]$/, '$&费'),
  )

/** "公积金贷款还款" tells more than "住房公积金管理中心" before it. */
export function thingIn(title: string): string {
  const things = thingsIn(title)
  const loan = things.find((thing) => isOfHome.test(thing))
  // "江西银行个人住房贷款还款明细"
  if (loan && /(住房|房屋|购房|按揭).*贷款/.test(loan)) return '房贷'
  return loan ?? things.find(knowsThing) ?? ''
}

/** "永辉超市" of "永辉超市会员购物记录", and "悦动健身" of "悦动健身会员记录" */
export function chainIn(title: string): string {
  const titled = thingsIn(title)
  const known = titled
    .flatMap((text) => wordsIn(text))
    .find(({ kind, text }) => (kind === 'shop' || kind === 'maker') && tells(text))
  if (known) return known.text
  const names = titled.flatMap(
    (text) => /^(?![我你他她咱]|家[里人])(.{2,8}?)(会员|储值|积分|(购物|加油|充值)卡)/.exec(text)?.[1] ?? [],
  )
  return names.find(tells) ?? ''
}

/** Books may have a sheet for each kind of payment, called "支出" or "转账记录". */
export function kindIn(title: string): Kind | 'neither' | null {
  const word = title
    .replace(/^[^\p{L}]*([一二三四五六]、)?|[^\p{L}]*$/gu, '')
    .replace(/(明细|记录|流水|账单)$/, '')
  if (
    !word ||
    word.length > 20 ||
    /借[入出贷还]|债|收款还款/.test(word) ||
    /^(其[他它]|报销)|\p{Script=Han}\s|给/u.test(word)
  )
    return null
  return (
    kindNamed(word) ??
    (neither.test(word) && ![isInstalment, isOfHome, isRefund].some((form) => form.test(word))
      ? 'neither'
      : null)
  )
}
