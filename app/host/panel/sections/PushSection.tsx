import { type FormEvent, useState } from 'react'
import { useObservable } from '../../../ui/useObservable'
import { badgeNumber, readPushes, received, usesBrowserNotifications } from '../../browser/push'
import { Switch } from '../controls'
import { panel } from '../panel'

const example = '{"route": "/bill/select_transaction_details", "extra": {"flow_id": 1}}'
const tap = (payload: string) => panel.send({ type: 'tapPush', payload })

/** What the push service has sent to this phone. A tap on it does the same as one on the phone. */
export function PushSection() {
  const [payload, setPayload] = useState(example)
  const pushes = readPushes(useObservable(received))
  const badge = useObservable(badgeNumber)
  const tapTyped = (event: FormEvent) => {
    event.preventDefault()
    tap(payload)
  }
  const askBrowser = async () => {
    usesBrowserNotifications.value = (await Notification.requestPermission()) === 'granted'
  }
  return (
    <details>
      <summary>Pushes</summary>
      <p>Number at the app's icon: {badge}</p>
      {useObservable(usesBrowserNotifications) ? (
        <Switch setting={usesBrowserNotifications} label="They also show as the browser's notifications" />
      ) : (
        <button type="button" onClick={askBrowser}>
          Show them as the browser's notifications too
        </button>
      )}
      <ol>
        {pushes.map(({ key, title, text, payload }) => (
          <li key={key}>
            <b>{title}</b> {text}{' '}
            <button type="button" onClick={() => tap(payload)}>
              Tap
            </button>
          </li>
        ))}
      </ol>
      <form onSubmit={tapTyped}>
        <textarea
          aria-label="Payload"
          value={payload}
          rows={3}
          onChange={(event) => setPayload(event.target.value)}
        />
        <button type="submit">Tap a push with it</button>
      </form>
    </details>
  )
}
