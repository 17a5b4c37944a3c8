import { enumeration, type MemberOf } from '../enumeration'
import { BelongType } from './bill'

/** Who is reminded of a bill. */
export const BillNotifyType = enumeration('BillNotifyType', {
  self: { label: '仅自己' },
  ta: { label: '仅对方' },
  together: { label: '双方' },
})
export type BillNotifyType = MemberOf<typeof BillNotifyType>

/** Whose bills of a former match are brought back. */
export const HistorySelectRangeType = enumeration('HistorySelectRangeType', {
  me: { value: 'me', label: '自己', number: 0 },
  other: { value: 'other', label: '对方', number: 1 },
  match: { value: 'match', label: '共同', number: 2 },
  all: { value: 'all', label: '所有', number: 3 },
})
export type HistorySelectRangeType = MemberOf<typeof HistorySelectRangeType>

/** Whose bills are cleared at once. */
export const BillAmountUserType = enumeration('BillAmountUserType', {
  self: { label: '自己' },
  other: { label: '对方' },
  common: { label: '共同' },
  all: { label: '所有' },
})
export type BillAmountUserType = MemberOf<typeof BillAmountUserType>

/** Whose bills a report counts, in the words of its tabs. */
export const FormBillEnum = enumeration('FormBillEnum', {
  all: { label: '总计', belongType: BelongType.all },
  self: { label: '自己', belongType: BelongType.me },
  ta: { label: '对方', belongType: BelongType.other },
  together: { label: '共同', belongType: BelongType.match },
})
export type FormBillEnum = MemberOf<typeof FormBillEnum>

/** The period of a report. Some calls name it by the second word. */
export const CalenderType = enumeration('CalenderType', {
  week: { value: 'week', secondWord: 'weekly', label: '周' },
  month: { value: 'month', secondWord: 'monthly', label: '月' },
  year: { value: 'year', secondWord: 'year', label: '年' },
})
export type CalenderType = MemberOf<typeof CalenderType>

/** What becomes of the bills of a category that is removed. */
export const TransferType = enumeration('TransferType', {
  deleteAll: { number: 1, label: '全部删除' },
  transferPart: { number: 2, label: '部分转移' },
  transferAll: { number: 3, label: '全部转移' },
})
export type TransferType = MemberOf<typeof TransferType>

/** What a row in the list of an account tells of. */
export const AssetDetailTypeEnum = enumeration('AssetDetailTypeEnum', {
  flow: { value: 'flow' },
  balanceChange: { value: 'record' },
  transfer: { value: 'transfer' },
})
export type AssetDetailTypeEnum = MemberOf<typeof AssetDetailTypeEnum>

/** Whose budget it is, in the order of the tabs. */
export const BudgetType = enumeration('BudgetType', {
  me: { budget: 'self', word: '我', label: '自己', belongType: BelongType.me },
  other: { budget: 'ta', word: 'Ta', label: '对方', belongType: BelongType.other },
  together: { budget: 'both', word: '我们', label: '共同', belongType: BelongType.match },
})
export type BudgetType = MemberOf<typeof BudgetType>

/** Whose bill list is captured, how people get there, and what opens the app. */
export const MultipleBillWayModel = enumeration('MultipleBillWayModel', {
  wechat: { label: '微信', path: '微信-我-服务-钱包-账单', link: 'weixin://' },
  alipay: { label: '支付宝', path: '支付宝-我的-账单', link: 'alipays://platformapi/startapp' },
  bankCard: { label: '银行卡', path: '银行app-我的-收支明细/账单', link: '' },
})
export type MultipleBillWayModel = MemberOf<typeof MultipleBillWayModel>

/** How far the reading of a screenshot has come. */
export const BillAnalysisState = enumeration('BillAnalysisState', {
  nothing: {},
  doing: {},
  success: {},
  failed: {},
})
export type BillAnalysisState = MemberOf<typeof BillAnalysisState>
