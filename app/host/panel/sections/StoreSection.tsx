import { useObservable } from '../../../ui/useObservable'
import { capturesNothing } from '../../browser/capture'
import { lastStorePage, storeAnswer, storeAnswers } from '../../browser/storeRating'
import { Choice, Switch } from '../controls'

/** The phone's app store, and its pictures of the screen. */
export function StoreSection() {
  return (
    <details>
      <summary>App store and pictures of the screen</summary>
      <Choice
        setting={storeAnswer}
        label="The store page"
        options={storeAnswers.map((answer) => [answer, answer])}
      />
      <p>
        Last asked for: <output>{useObservable(lastStorePage) || 'never'}</output>
      </p>
      <Switch setting={capturesNothing} label="Pictures of the screen come out empty" />
    </details>
  )
}
