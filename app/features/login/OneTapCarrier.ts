import { isJsonObject, type JsonObject } from '../../../shared/json'
import { lenient, record } from '../../../shared/record'
import { single } from '../../core/single'
import { host } from '../../host/bridge'
import { dismissLoadingDialog } from '../../ui/loading'
import { screenHeight, screenWidth } from '../../ui/screen'
import { oneTapPage } from './oneTapPage'

const channel = 'mx_login_sso'
const carrierPageIsShown = '600001'

const callback = record({
  resultCode: lenient.optionalText,
  requestId: lenient.optionalText,
  msg: lenient.optionalText,
})

/** What the carrier's page reports while it is open. */
export class MxSsoCallbackResult {
  readonly resultCode: string | null
  readonly requestId: string | null
  readonly msg: string | null

  constructor(readonly map: JsonObject) {
    const { resultCode, requestId, msg } = callback.fromJson(map)
    this.resultCode = resultCode
    this.requestId = requestId
    this.msg = msg
  }

  toString(): string {
    return `MxSsoCallbackResult: ${this.resultCode}, ${this.requestId}, ${this.msg}`
  }
}

/** The carrier, which knows the phone's own number. */
export class OneTapCarrier {
  constructor(onResult: (result: MxSsoCallbackResult) => void) {
    host.handle(channel, (method, result) => {
      if (method === 'loginCallback' && isJsonObject(result)) onResult(new MxSsoCallbackResult(result))
    })
  }

  /** Its page is drawn as the app says. */
  async prepare(): Promise<void> {
    await host.invoke(channel, 'sso:init')
    await host.invoke(channel, 'sso:setUIConfig', oneTapPage(screenWidth(), screenHeight()))
  }

  /** Whether it can tell the number of this phone. */
  async isInstalled(): Promise<boolean> {
    return (await host.invoke(channel, 'sso:isInstalled').catch(() => false)) === true
  }

  /** Opens its page. */
  auth(): Promise<unknown> {
    return host.invoke(channel, 'sso:auth')
  }
}

/** Those of the login configuration. */
export const loginSettings = single(() => new Map<string, object>())

/** None before it was prepared, or when that failed. */
export function getSsoTokenSetting(): OneTapCarrier | null {
  const carrier = loginSettings().get('sso/token')
  return carrier instanceof OneTapCarrier ? carrier : null
}

/** At the start, for who isn't signed in; after a sign-out by the page that follows. */
export async function prepareCarrier(): Promise<OneTapCarrier> {
  const known = getSsoTokenSetting()
  if (known) return known
  const carrier = new OneTapCarrier(({ resultCode }) => {
    if (resultCode === carrierPageIsShown) dismissLoadingDialog()
  })
  await carrier.prepare()
  loginSettings().set('sso/token', carrier)
  return carrier
}
