import { type VaultPlanModel, VaultPlayPeriod, VaultPlayWay } from '../../../shared/records/vault'
import { cashSymbol, centsOfYuan, formatCompactAmount } from '../../core/amounts'
import { getOnlineConfig } from '../../core/onlineConfig'
import { toChineseNumeral } from '../../core/toChineseNumeral'

/** Vaults hold real money. */
export const vaultAmount = (cents: number) => formatCompactAmount(cents / 100, { symbol: cashSymbol })

/** The words and numbers of the shortest period, which the server may change. */
const tryOut = () => ({
  vault_store_times_list: [3, 7],
  store_times_text: '攒%1次试试水',
  current_store_times: 7,
  ...getOnlineConfig('vault_plan_times_desc', {}),
})

/** The amount of a saving, in yuan, unless another one is typed. */
export const usualPlanAmount = () => (getOnlineConfig('vaultPlanAmount', 100) / 100).toFixed(2)
export const usualPlanName = '攒钱计划'
export const mostPerSaving = 20_000

export function vaultPlayWayOf(calendarType: string): VaultPlayWay {
  return VaultPlayWay.members.find(({ value }) => value === calendarType) ?? VaultPlayWay.daily
}

/** How many savings the server is asked for; -1 for ever. */
export function vaultPlanTimes(period: VaultPlayPeriod, way: VaultPlayWay): number {
  if (period === VaultPlayPeriod.threeDays) return tryOut().current_store_times
  if (period === VaultPlayPeriod.always) return -1
  return way[period.name as 'week' | 'month' | 'quarter' | 'halfYear' | 'year']
}

/** In the order in which they are tried: seven daily savings are a week. */
const countedPeriods = ['year', 'halfYear', 'quarter', 'week', 'month'] as const

export function vaultPlanPeriodOf(calendarType: string, planTimes: number): VaultPlayPeriod {
  const way = vaultPlayWayOf(calendarType)
  const period = countedPeriods.find((name) => way[name] === planTimes)
  if (period) return VaultPlayPeriod[period]
  return tryOut().vault_store_times_list.includes(planTimes)
    ? VaultPlayPeriod.threeDays
    : VaultPlayPeriod.always
}

export function vaultPeriodPickerLabel(period: VaultPlayPeriod): string {
  const { store_times_text, current_store_times } = tryOut()
  return period === VaultPlayPeriod.threeDays
    ? store_times_text.replaceAll('%1', String(current_store_times))
    : period.label
}

export function vaultPeriodEstimateLabel(period: VaultPlayPeriod): string {
  if (period === VaultPlayPeriod.threeDays) return `${toChineseNumeral(tryOut().current_store_times)}次`
  return (period === VaultPlayPeriod.always ? VaultPlayPeriod.year : period).label
}

export function vaultPeriodCardLabel(period: VaultPlayPeriod, planTimes: number): string {
  if (period === VaultPlayPeriod.threeDays) return `攒${planTimes}次`
  if (period === VaultPlayPeriod.always) return period.label
  return `攒${period === VaultPlayPeriod.quarter ? '三个月' : period.label}`
}

/** "每天攒¥5.00｜攒一年" */
export function vaultPlanSummaryLabel({ amount, calendar_type, plan_times }: VaultPlanModel): string {
  const period = vaultPlanPeriodOf(calendar_type, plan_times)
  return `${vaultPlayWayOf(calendar_type).label}${vaultAmount(amount)}｜${vaultPeriodCardLabel(period, plan_times)}`
}

/** Cents of what was typed; 0 for what is no amount. */
export const centsOfText = (yuan: string) => centsOfYuan(Number(yuan) || 0)

/** How many savings are counted on: those of a year, when the plan has no end. */
export function vaultEstimateTimes(period: VaultPlayPeriod, way: VaultPlayWay): number {
  return period === VaultPlayPeriod.always ? way.year : vaultPlanTimes(period, way)
}

export function vaultPlanEstimate(yuan: string, period: VaultPlayPeriod, way: VaultPlayWay): string {
  return ((vaultEstimateTimes(period, way) * centsOfText(yuan)) / 100).toFixed(2)
}

export const isEnded = ({ plan_status }: VaultPlanModel) => plan_status === 2
