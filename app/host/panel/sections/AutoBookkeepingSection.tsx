import { useState } from 'react'
import { accessibilityService, appIntents, hasShortcut, isPaymentNoted } from '../../browser/autoBookkeeping'
import { Choice, Switch } from '../controls'
import { panel } from '../panel'

const payment = new URLSearchParams({
  money: '28.5',
  type: '0',
  amountType: '餐饮',
  remark: '幸福面馆',
})

/** Payments that the phone notes, and what it needs for that. */
export function AutoBookkeepingSection() {
  const [problem, setProblem] = useState('')
  const pay = () => {
    const isNoted = isPaymentNoted()
    if (isNoted) panel.send({ type: 'link', link: `fenmo://autosave?${payment}` })
    setProblem(isNoted ? '' : 'The phone doesn’t note payments: automatic bookkeeping isn’t set up.')
  }
  return (
    <details>
      <summary>Automatic bookkeeping</summary>
      <p>
        “os” and “brand” under “What the phone is” make another phone of it: “ios”, or a maker such as
        “Xiaomi”.
      </p>
      <Choice
        setting={accessibilityService}
        label="Android’s accessibility service"
        options={[
          ['off', 'off'],
          ['on', 'on'],
          ['missing', 'the phone has none'],
        ]}
      />
      <Switch setting={appIntents} label="The iPhone has App Intents" />
      <Switch setting={hasShortcut} label="The iPhone has the app’s shortcut" />
      <button type="button" onClick={pay}>
        Pay ¥28.50 in a shop
      </button>{' '}
      <output>{problem}</output>
    </details>
  )
}
