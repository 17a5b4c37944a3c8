import { useState } from 'react'
import { CustomMessageType } from '../../../../shared/records/chat'
import { useObservable } from '../../../ui/useObservable'
import { sendStandInMessage } from '../../browser/chat/chatService'
import { chatCut, chatReadState, nextHistoryFails, nextLoginFails } from '../../browser/chat/chatSettings'
import type { ChatSdkEvents } from '../../chatSdk'
import { Switch } from '../controls'
import { panel } from '../panel'

/** What nothing here causes, with what the chat service would say. */
const events: { [Event in keyof ChatSdkEvents]?: ChatSdkEvents[Event] } = {
  kickedByOtherDevice: undefined,
  loggedInOnOtherDevice: 'another phone',
  tokenWillExpire: undefined,
  tokenDidExpire: undefined,
  reactionsChanged: [],
}

const kinds = ['text', ...CustomMessageType.members.map(({ value }) => value), 'deposit', 'unreadable']

export function ChatSection() {
  const [kind, setKind] = useState(kinds[0] ?? '')
  const [text, setText] = useState('')
  const [problem, setProblem] = useState('')
  const readState = useObservable(chatReadState)
  const send = () =>
    sendStandInMessage(kind).then(
      () => setProblem(''),
      (error: Error) => setProblem(error.message),
    )
  return (
    <details>
      <summary>Chat</summary>
      <p>{readState || 'Nobody is signed in to the chat.'}</p>
      <Switch setting={chatCut} label="The chat has no connection" />
      <Switch setting={nextLoginFails} label="The next login to the chat fails" />
      <Switch setting={nextHistoryFails} label="The next page of old messages fails" />
      <label>
        The butler sends a message of the kind
        <select value={kind} onChange={(event) => setKind(event.target.value)}>
          {kinds.map((name) => (
            <option key={name}>{name}</option>
          ))}
        </select>
      </label>
      <button type="button" onClick={send}>
        Send it
      </button>
      {problem && <p role="alert">{problem}</p>}
      <label>
        The app itself sends a text, which the rules of the chat check
        <input value={text} onChange={(event) => setText(event.target.value)} />
      </label>
      <button type="button" disabled={!text} onClick={() => panel.send({ type: 'chatText', text })}>
        Let the app send it
      </button>
      {Object.entries(events).map(([event, argument]) => (
        <button key={event} type="button" onClick={() => panel.send({ type: 'chatEvent', event, argument })}>
          {event}
        </button>
      ))}
      <button type="button" onClick={() => panel.send({ type: 'registerPush' })}>
        A vendor registers this phone for pushes
      </button>
    </details>
  )
}
