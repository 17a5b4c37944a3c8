import { getLogger } from '../../core/log'
import { openUrl } from '../../host/urlLauncher'

/** Hands the person over to Alipay. False when the phone has no app for the link. */
export async function openJumpLink(link: string): Promise<boolean> {
  const isOpen = await openUrl(link)
  if (!isOpen) getLogger('Vault').info('跳转失败')
  return isOpen
}
