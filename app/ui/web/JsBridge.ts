import { isJsonObject, type JsonObject, readJsonMap } from '../../../shared/json'
import { handleGlobalError } from '../../host/globalErrors'

type Answer = JsonObject | undefined

/** What a page can ask for. The result is the reply; without one, or after a failure, the page isn't answered. */
export type JsHandler = (params: JsonObject) => Answer | Promise<Answer>

/** By the name that a page calls them with. */
export type JsHandlers = Readonly<Record<string, JsHandler>>

interface JsBridgeMessage {
  type: string
  params: JsonObject
  /** Empty when the page wants no reply. */
  callback: string
}

/** "onToken" or "page.onToken": a name, never a piece of script. */
const functionName = /^[\w$]+(\.[\w$]+)*$/

/** Runs what a web page asks for, and answers through a function of the page. */
export class JsBridge {
  constructor(private readonly handlers: JsHandlers) {}

  async take(text: string, reply: (callback: string, answer: JsonObject) => void): Promise<void> {
    const message = readMessage(text)
    if (!message || !Object.hasOwn(this.handlers, message.type)) return
    try {
      const answer = await this.handlers[message.type]?.(message.params)
      if (answer && message.callback) reply(message.callback, answer)
    } catch (error) {
      handleGlobalError(error)
    }
  }
}

/** Nothing when a page sends what can't be meant. */
function readMessage(text: string): JsBridgeMessage | null {
  const message = parse(text)
  if (!isJsonObject(message)) return null
  const { type, params, callback } = message
  if (typeof type !== 'string' || !isJsonObject(params ?? {})) return null
  const name = callback ?? ''
  if (typeof name !== 'string' || (name && !functionName.test(name))) return null
  return { type, params: readJsonMap(message, 'params'), callback: name }
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}
