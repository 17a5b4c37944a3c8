import { askStandIn } from './askStandIn'

/** Somebody whom an outside company knows. */
export interface OutsidePerson {
  company: 'wechat' | 'qq' | 'apple' | 'alipay' | 'carrier'
  subject: string
  nickname?: string
  /** What the app has brought along from the server. */
  request?: string
}

/** The one-time code by which the server recognises the person. */
export const vouchFor = (person: OutsidePerson) => askStandIn<string>('vouch', person)
