import type { LoginType } from '../../../shared/records/loginType'
import { trackCmgoEvent } from '../../core/analytics'
import { getLogger } from '../../core/log'
import type { Observable } from '../../core/Observable'
import { privacyInitCoordinator } from '../../host/PrivacyInitCoordinator'
import { showToast } from '../../ui/toast'
import { loginConfig } from './loginConfig'

/**
 * Before every sign-in: asks when the box isn't ticked, and ticks it. False when the person declines. `type` is
 * given where the way to sign in is chosen, which is counted.
 */
export async function hasConsent(isTicked: Observable<boolean>, type?: LoginType): Promise<boolean> {
  const isGiven = await askConsent(isTicked, type)
  if (isGiven) void storeConsent()
  return isGiven
}

/** The same before another app is told of the consent: false also when the phone could not keep it. */
export async function hasStoredConsent(isTicked: Observable<boolean>, type: LoginType): Promise<boolean> {
  if (!(await askConsent(isTicked, type))) return false
  const isStored = await storeConsent()
  if (!isStored) showToast('需要同意隐私协议～')
  return isStored
}

async function askConsent(isTicked: Observable<boolean>, type?: LoginType): Promise<boolean> {
  if (type) trackCmgoEvent('DL.DL.CK', { type: type.name })
  if (!isTicked.value && (await loginConfig().askPrivacyConsent()) === 'disAgree') return false
  isTicked.value = true
  return true
}

async function storeConsent(): Promise<boolean> {
  const isStored = await privacyInitCoordinator().agreePrivacy()
  getLogger('mxlogin日志').info(`agree privacy on login dialog: ${isStored}`)
  return isStored
}
