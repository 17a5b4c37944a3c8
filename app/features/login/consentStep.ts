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
  if (type) trackCmgoEvent('DL.DL.CK', { type: type.name })
  if (!isTicked.value && (await loginConfig().askPrivacyConsent()) === 'disAgree') return false
  isTicked.value = true
  const agreed = await privacyInitCoordinator().agreePrivacy()
  getLogger('mxlogin日志').info(`agree privacy on login dialog: ${agreed}`)
  if (!agreed) showToast('需要同意隐私协议～')
  return agreed
}
