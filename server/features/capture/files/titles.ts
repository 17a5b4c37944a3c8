import { knowsThing } from '../../category/categoryByWords'

/* What a file or a sheet is called tells what its payments were for. */

/** "水费" of "2026年水费缴费记录.xls" */
export const thingsIn = (title: string) =>
  (title.replace(/\d+[年月日]?/g, ' ').match(/\p{Script=Han}+/gu) ?? []).map((word) =>
    word.replace(
      /(缴费|支付|消费|交易|充值)?([度升]数|(?<=加油|充电)量|记录|明细|账单|清单|流水|统计|导出|登记|表|记?账[本簿]|日期|时间)+$/,
      '',
    ),
  )

export const thingIn = (title: string) => thingsIn(title).find(knowsThing) ?? ''
