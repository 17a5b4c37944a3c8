import { alipay } from '../../browser/alipay'
import { makerPages } from '../../browser/otherApps'
import { chatApps, shareAnswer } from '../../browser/share'
import { nextFileShareFails } from '../../browser/shareFiles'
import { MXShareResultCode } from '../../ShareManager'
import { Choice, Switch } from '../controls'
import { panel } from '../panel'

const answers = [
  ...MXShareResultCode.members.map(
    ({ name, position }) => [JSON.stringify({ code: position, msg: null }), name] as const,
  ),
  ['sent', 'an answer that nobody can read'] as const,
]

const billLists = [
  ['wechat', '微信'],
  ['alipay', '支付宝'],
  ['bank', '银行'],
] as const

/** What else is on the phone, and what it answers. */
export function OtherAppsSection() {
  return (
    <details>
      <summary>Other apps</summary>
      {[...Object.values(chatApps), alipay].map(({ name, isInstalled }) => (
        <Switch key={name} setting={isInstalled} label={`${name} is installed`} />
      ))}
      <Switch setting={alipay.forgetsCode} label={`${alipay.name} agrees without a code`} />
      <p>
        <button type="button" onClick={() => panel.send({ type: 'openAlipayAgain' })}>
          Open the last link to {alipay.name} again
        </button>
      </p>
      <p>
        {billLists.map(([app, name]) => (
          <button key={app} type="button" onClick={() => panel.send({ type: 'openPaymentApp', app })}>
            Open the bill list of {name}
          </button>
        ))}
      </p>
      <Choice setting={shareAnswer} label="Sharing ends with" options={answers} />
      <Switch setting={nextFileShareFails} label="The share sheet for the next file can't be opened" />
      {makerPages.map(({ method, name, exists }) => (
        <Switch key={method} setting={exists} label={`The phone has the page ${name} (${method})`} />
      ))}
    </details>
  )
}
