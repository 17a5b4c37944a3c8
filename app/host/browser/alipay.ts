import type { ChannelMethods } from '../bridge'
import { PanelSetting } from '../PanelSetting'
import { askStandIn } from './askStandIn'
import { chooseInApp } from './chooseInApp'
import { vouchFor } from './vouchFor'

export const alipay = {
  name: '支付宝',
  isInstalled: new PanelSetting('alipayInstalled', true),
  /** The person has agreed, and the code is missing all the same. */
  forgetsCode: new PanelSetting('alipayForgetsCode', false),
}

const accounts = ['13800001234', '13900005678', '15000009012']

/** Plays the payment app: whoever agrees there lets the server know the account. */
export const alipayChannel: ChannelMethods = {
  async auth({ auth_info }: { auth_info: string }) {
    if (!alipay.isInstalled.value) return null
    const account = accounts[(await chooseInApp(question)) ?? -1]
    if (!account) return { success: false, msg: '已取消授权', resultCode: 'cancelled', resultData: {} }
    const code = await vouchFor({ company: 'alipay', subject: account, request: auth_info })
    const result = alipay.forgetsCode.value ? 'state=agreed' : `state=agreed&auth_code=${code}`
    return { success: true, msg: '', resultCode: 'agreed', resultData: { result } }
  },
}

/** The link that led here last: what it asks for can be confirmed later. */
const lastLink = new PanelSetting<string>('alipayLastLink', '')

interface Asked {
  question: string
  isOpen: boolean
}

/** Ends once it shows. Whoever goes back without a choice leaves the question open. */
export async function openPocket(link = lastLink.value): Promise<void> {
  const number = new URL(link).searchParams.get('number')
  const show = (question: string, answers: readonly string[] = []) =>
    chooseInApp({ app: alipay.name, title: '小荷包', question, answers })
  const showProblem = (error: unknown) => void show(error instanceof Error ? error.message : String(error))
  const decide = async ({ question, isOpen }: Asked) => {
    const answer = await show(question, isOpen ? ['确认', '取消'] : [])
    if (answer !== undefined) await askStandIn('alipay/decide', { number, isConfirmed: answer === 0 })
  }
  if (number === null) return void show('可以在这里往小荷包存钱')
  lastLink.value = link
  try {
    const asked = await askStandIn<Asked>('alipay/look', { number })
    decide(asked).catch(showProblem)
  } catch (error) {
    showProblem(error)
  }
}

const question = {
  app: alipay.name,
  title: '授权',
  question: '啾朵口袋申请绑定你的支付宝账号',
  answers: accounts,
}
