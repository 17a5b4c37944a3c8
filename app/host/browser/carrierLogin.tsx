import { type ChannelMethods, host } from '../bridge'
import { PanelSetting } from '../PanelSetting'
import type { CarrierPage } from './CarrierSheet'
import { closeHostPage, openHostPage } from './hostPage'
import { vouchFor } from './vouchFor'

/** The number of the phone's SIM card; empty without one. */
export const simNumber = new PanelSetting<string>('simNumber', '')
/** What the carrier says instead of telling the number; empty for no failure. */
export const carrierFailure = new PanelSetting<string>('carrierFailure', '')

const channel = 'mx_login_sso'

let page: CarrierPage | null = null

const answer = (code: number, msg: string, token = '', extra = {}) =>
  JSON.stringify({ auth: { token }, extra, code, msg })

type Choice = 'login' | 'other' | 'closed'

async function showSheet(page: CarrierPage): Promise<Choice> {
  const { CarrierSheet } = await import('./CarrierSheet')
  const chosen: Choice[] = []
  const choose = (choice: Choice) => {
    chosen.push(choice)
    closeHostPage()
  }
  const left = openHostPage(<CarrierSheet page={page} number={simNumber.value} choose={choose} />)
  void host.call(channel, 'loginCallback', { resultCode: '600001', msg: 'the page is shown' })
  await left
  return chosen[0] ?? 'closed'
}

/** Plays the carrier, which knows the number of its card. */
export const carrierChannel: ChannelMethods = {
  'sso:init': () => {},
  'sso:setUIConfig': (given: CarrierPage) => {
    page = given
  },
  'sso:isInstalled': () => page !== null && simNumber.value !== '',
  async 'sso:auth'() {
    if (!page) return answer(-1, '一键登录未初始化')
    const choice = await showSheet(page)
    if (choice === 'other') return answer(700, '', '', { clickOther: true })
    if (choice === 'closed') return answer(204, '已取消登录')
    if (carrierFailure.value) return answer(500, carrierFailure.value)
    const subject = `+86${simNumber.value}`
    return vouchFor({ company: 'carrier', subject }).then(
      (token) => answer(200, '', token),
      (error) => answer(500, error instanceof Error ? error.message : String(error)),
    )
  },
}
