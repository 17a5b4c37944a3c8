import { oneOf } from '../oneOf'

/** Stands in the texts of many payments, and tells nobody what one of them was. */
export const untold = oneOf('gu', [
  // "尾号3306", "为138****2211", "云A***62" and "车牌湘A2B31"
  /(户号)?尾号[:：]?\d{3,4}\s?(?=\p{Script=Han}{2})/u,
  /(?<=\p{Script=Han}{2})[\s(（]*户号(尾号)?[:：]?\d{3,}[)）]?$/u,
  /(?<=\p{Script=Han}{2})(订单)?[-－—:：\s]*\d{6,}$/u,
  /(?<!\d)1\d{10}(?!\d)/u,
  /(为|[户卡账尾]号)?[:：]?(?<!\d)\d{1,20}\*{2,}\d*(\*(?=\p{Script=Han}{2}))?/u,
  /(?<=[-－—\s])\p{Script=Han}[A-Z][·A-Z\d]*\*+[A-Z\d]*$/u,
  /[京津沪渝冀豫云辽黑湘皖鲁新苏浙赣鄂桂甘晋蒙陕吉闽贵粤青藏川宁琼][A-Z][·A-Z\d]*\*+[A-Z\d]*(?=.)/u,
  // "等3件商品"
  /等?共?\d+件(商品|宝贝)$/u,
  /等\d+件$/u,
  /(?<=.{3})(?<![一二三特])等$/u,
  // What is paid in parts, but not that it was a fee.
  /\s?第\d+期?\/共?\d+期(?=\s?(手续费|利息))/u,
  /[(（]\d+期[)）](?=手续费|利息)/u,
  /(?<=.{2})((外卖)?订单|(20\d{2}年)?第[一二三四]季度|\s?[(（]?第\d+期?\/共?\d+期.*)$/u,
  // Days and seasons.
  /(?<!\d)20\d{2}年?[春夏秋冬]{0,2}[季装]?新[款品]/u,
  /[-－—]\d{1,2}月\d{1,2}日(行程|汇总)?$/u,
  /(?<=花呗)20\d{2}年\d{1,2}月账单/u,
  /^(20\d{2}[-—/]?){1,2}学年度?(?=.{2})/u,
  /(?<=\p{Script=Han}{3})20\d{2}[-—]20\d{2}(年度|学年|采暖季|供暖季|采暖期|供暖期)?$/u,
  /[-－—]20\d{2}[.年]\d{1,2}([.月]\d{1,2}日?|月)(份?账单)?/u,
  // "有限公司" and where a registered seller has its offices.
  /(有限责任|股份有限|有限|分)公司/u,
  /(?<=店[)）]).+/u,
  /(?<=^\p{Script=Han}{1,6})[(（][A-Za-z][A-Za-z .&'-]*[)）](?=[\p{L}\d])/u,
  /(\s|(?<=\p{Script=Han}))CHN$/u,
  // What shops and apps write around all that they sell.
  /(?<=^App Store) & Apple Music$/u,
  /(?<=^\p{Script=Han}{2,4})平台商户$/u,
  /^PAYPAL \*(?=\w{3})/u,
  /^(公益|爱心)(?=捐)/u,
  /(?<=[快专拼]车)[-－—]\p{Script=Han}{1,3}(先生|女士|师傅)/u,
  /(?<=[-－—→至到]\p{Script=Han}{2,6})\s+[CDGKTZ]\d{1,4}次?(?!\S)(\s+\S{1,2}等?[座卧])?/u,
  /(?<=超市|[优买]鲜|鲜生|盒马|买菜|商店|便利店)(门店|小程序)?订单[-－—].+$/u,
  /^发给“/u,
  /(?<=^发给“.{1,40})”$/u,
])
