import { enumeration, type MemberOf } from '../../../shared/enumeration'
import type { JsonObject } from '../../../shared/json'
import { setUserProperties, trackEvent } from '../../core/analytics'
import type { AdReport } from '../../host/adSdk'
import { adLog } from './AdEventHub'

export const MXADActionEnum = enumeration('MXADActionEnum', {
  clickAd: { label: '点击广告' },
  startPlay: { label: '开始播放广告' },
  finishPlay: { label: '完成播放广告' },
  skipAd: { label: '中途跳过广告' },
})
export type MXADActionEnum = MemberOf<typeof MXADActionEnum>

export const MXADTypeEnum = enumeration('MXADTypeEnum', {
  reward: { label: '激励广告', counter: 'jlsp_cnt' },
  splash: { position: 2, label: '开屏广告', counter: 'kp_cnt' },
  interstitial: { position: 4, label: '插屏广告', counter: 'cp_cnt' },
})
export type MXADTypeEnum = MemberOf<typeof MXADTypeEnum>

/** Who has filled an ad. */
export const NetworkFirm = enumeration('NetworkFirm', {
  unknown: { id: -1811, label: '未知' },
  tencent: { id: 8, label: '腾讯广告' },
  csj: { id: 15, label: '穿山甲' },
  baiDu: { id: 22, label: 'Baidu' },
  kuaiShou: { id: 28, label: '快手' },
  taku: { id: 66, label: 'Taku ADX' },
  groMore: { id: 101131, label: 'groMore' },
  jingDong: { id: 72, label: '京媒' },
})

const textOf = (value: unknown) => (typeof value === 'string' ? value : undefined)

export function adInfoFromReport({ extra }: AdReport): JsonObject {
  return {
    ad_provider: NetworkFirm.members.find(({ id }) => id === extra.network_firm_id)?.label,
    ad_source_id: textOf(extra.adsource_id),
    ad_id: textOf(extra.id),
  }
}

export function reportAdEvent(
  action: MXADActionEnum,
  scenario: string,
  type: MXADTypeEnum,
  adInfo: JsonObject = {},
  duration?: number,
): void {
  const all = { action: action.label, ad_scenario: scenario, ad_type: type.label, duration, ...adInfo }
  const event = Object.fromEntries(Object.entries(all).filter(([, value]) => value !== undefined))
  adLog.info(JSON.stringify(event))
  trackEvent('ad_event', event)
}

/** Tells the analytics of one ad after the other: that it was asked for, how it began and how it ended. */
export class AdEventReporter {
  private scenario: string | null = null
  private startedAt: number | null = null

  constructor(private readonly type: MXADTypeEnum) {}

  /** The app asks for an ad. */
  reportRequest(scenario: string): void {
    this.scenario = scenario
    reportAdEvent(MXADActionEnum.clickAd, scenario, this.type)
  }

  reportPlayStart(report: AdReport): void {
    reportAdEvent(MXADActionEnum.startPlay, this.scenario ?? '', this.type, adInfoFromReport(report))
    this.startedAt = Date.now()
  }

  /** Counts as seen. */
  reportPlayEnd(report: AdReport): void {
    if (this.end(MXADActionEnum.finishPlay, report))
      setUserProperties({ total_ad_cnt: { [this.type.counter]: 1 } })
  }

  reportSkip(report: AdReport): void {
    this.end(MXADActionEnum.skipAd, report)
  }

  /** False when nothing had begun. */
  private end(action: MXADActionEnum, report: AdReport): boolean {
    const { scenario, startedAt } = this
    this.scenario = null
    this.startedAt = null
    if (scenario === null || startedAt === null) return false
    const seconds = Math.trunc((Date.now() - startedAt) / 1000)
    reportAdEvent(action, scenario, this.type, adInfoFromReport(report), seconds)
    return true
  }
}
