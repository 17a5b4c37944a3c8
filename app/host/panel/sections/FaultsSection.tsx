import { connectionKind } from '../../browser/connectivity'
import { refuseClipboard, refuseConsent } from '../../browser/system'
import { connectionKinds } from '../../ConnectivityService'
import { nextAnswerGetsLost, queueCut, slow, uneven } from '../../network'
import { Choice, Switch } from '../controls'
import { panel } from '../panel'

export function FaultsSection() {
  return (
    <details>
      <summary>What can go wrong</summary>
      <Switch setting={slow} label="Slow connection: every answer comes 8 s late" />
      <Switch
        setting={uneven}
        label="Uneven connection: answers come up to 3 s late and overtake each other"
      />
      <Switch setting={nextAnswerGetsLost} label="The next change is carried out, but its answer gets lost" />
      <Switch setting={queueCut} label="No connection to the message queue" />
      <Choice
        setting={connectionKind}
        label="Kind of connection"
        options={connectionKinds.map((kind) => [kind, kind])}
      />
      <Switch setting={refuseConsent} label="The phone can't store the privacy consent" />
      <Switch setting={refuseClipboard} label="The clipboard refuses" />
      <button type="button" onClick={() => panel.send({ type: 'throwError' })}>
        Throw an error
      </button>
    </details>
  )
}
