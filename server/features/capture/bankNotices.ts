import { namesNothing } from './names'

/** "12月30日11:34支出(消费财付通-邕江医院)5,000.00元，余额18,706.31元。" of what a bank writes about a card. */
const notice =
  /(?<payer>\p{Script=Han}{2,12})?(?<day>(?:\d{1,2}月)?\d{1,2}日)\s*(?:(?<hour>\d{1,2})[:：时](?<minute>\d{1,2})分?|(?=\p{Script=Han}{0,4}(?:消费|支付|转账|[支收]入|收到|还款|退款)))(?<what>(?:(?!\d{1,2}日)[^。]){2,60}?)-?(?<amount>\d[\d,，]{0,12}(?:\.\d{2}元?|元))(?<rest>(?:(?![【您])(?:[^。\]]|。(?=对方|商户|[收付]款|财付通|支付宝|微信支付))){0,60})/gu
/** Lists name cards too, but speak to nobody. */
const ofCard = /您.{0,12}\d{4}|您尾号\d{3}|账户\*\d{4}|尾号\d{3,4}账户/
const longestCard = 25
const hasFailed = /失败|[未不]成功/
/** It is sent before anything is paid. */
const ofCode = /验证码|校验码|动态(密码|口令)/
const comes = /收入|收到|收款|工资|结息|存入|[转汇]入|入账|到账|退[款货]|转存/
const names = [
  /[(（【](.+?)[)）】]/,
  /收到(.+?)转[账入]/,
  /^(.{2,4})账户\d*向您/,
  /^向(?!您)(.+?)(跨行|转[账出]|汇款|[支付][付款出]|消费)/,
  /在(.+?)(快捷|网上|扫码)?(消费|支付)/,
]
const payee = /(?:对方(?:户名)?|摘要|商户(?:名称|为)?|[收付](?:款[人方]|方)|^至)[:：\s]?([^,，:：[]+)/
/** "可用余额￥2,003.44元。财付通-罗森" */
const carried = /。((?:财付通|支付宝|微信支付)[-－—][^。，,]+)/
const note = /(?:备注|附言|用途)[:：\s]?([^,，:：]+)/

/** Whose card it was, and which way the money went. */
const untold =
  /[，,]交易(类型|金额)[:：\s]*|^向.*卡(?=.)|^(您尾号\d+)?账户(\*\d+\*?)?|^收到(?=.)|^完成|人民币|[¥￥]|交易(?=人民币)|[，,]?([支收][出入]|支取|(?<=支付)转出)(金额)?(?=[人民币¥￥]*$)/g

/** What payment apps show on a locked phone, and how long ago: "你有一笔25.80元的支出", or "付款金额￥58.00，收款方：小满花房". */
const pushed =
  /(?:(?<when>[^。，]{2,12})，[^。，\d]{0,9}?)?(?:[你您]有一笔(?<amount>[\d,，]{1,12}\.\d{2})元的?(?<way>支出|收入)|(?<=，\S{0,9})(?:已支付|[付收]款金额|收款到账)[:：\s]*[¥￥]?(?<sum>[\d,，]{1,12}\.\d{2})元?(?:[，,][收付]款方[:：]?(?<whom>[^，。]{2,20}))?)/g

/** "交易类型 快捷支付" above "交易金额 36.00元": elsewhere a line ends anywhere in a sentence. */
const label = /^(?=\p{Script=Han}{4}[:：\s])(交易|商户|可用|账户|对方)(时间|类型|金额|名称|余额|户名)/u
/** "建设银行 17:36" above each message of a locked phone */
const sentAt =
  /^(?![昨今前]天|星期|周)[^\d，。,:：]{2,12}?[\s·•]+((?:昨天\s?)?(?:[上下中]午|早上|晚上|凌晨)?\d{1,2}[:：]\d{2}|\d{1,2}\s?(?:分钟|小时)前|刚刚|现在|昨天)$/
const textOf = (lines: string[]) =>
  lines.map((line) => (label.test(line) ? `，${line}` : line.replace(sentAt, '。$1，'))).join('')

/** Each with its name and its amount in a line, and its moment below. */
export const noticesIn = (lines: string[]): string[][] => noticesOf(textOf(lines))

const noticesOf = (text: string): string[][] => [
  ...Array.from(text.matchAll(pushed), ({ 0: whole, groups = {} }) => {
    const { when = '', amount, way, sum, whom = '微信支付' } = groups
    const moment = /^(?!昨天).*\d[:：]\d/.test(when) ? `今天 ${when}` : when
    const isGain = way === '收入' || /收款(金额|到账)/.test(whole)
    return [`${amount ? '支付宝' : whom} ${isGain ? '+' : '-'}${amount ?? sum}`, ...(moment ? [moment] : [])]
  }),
  ...[...text.matchAll(notice)].flatMap(({ index, groups = {} }) => {
    const { payer = '', day, hour, minute = '', what = '', amount, rest = '' } = groups
    const card = text.slice(Math.max(index - longestCard, 0), index) + payer + what
    if (!ofCard.test(card) || ofCode.test(what + rest)) return []
    const called = names.map((form) => form.exec(what)?.[1]).find(Boolean)
    const told =
      (called && !namesNothing(called) ? called : (payee.exec(rest) ?? carried.exec(rest))?.[1]) ??
      called ??
      /^[(（[](.+?)[)）\]]/.exec(rest)?.[1]
    const isRepaid = what.includes('还款') && (what.startsWith('收到') || card.includes('信用卡'))
    const how = isRepaid ? '信用卡还款' : what.replace(untold, '')
    const why = note.exec(rest)?.[1] ?? ''
    const from = what.startsWith('向您') && payer.replace(/于$/, '')
    const name = told ?? (from || how || /^[，,]([^，,]+)/.exec(rest)?.[1] || what)
    const moment = hour ? `${day}${hour}:${minute.padStart(2, '0')}` : `${day}`
    const whole = told && !namesNothing(why) ? `${name} ${why}`.trim() : name
    const hasCome = comes.test(what) || (payer && what.startsWith('向您'))
    const outcome = hasFailed.test(what + rest) ? ['交易失败'] : []
    return [[`${whole} ${hasCome ? '+' : '-'}${amount}`, moment, ...outcome]]
  }),
]
