import { appRouter } from '../../core/router'
import { showCustomMessageDialog } from '../../ui/dialogs/CustomMessageDialog'
import { showToast } from '../../ui/toast'
import { loginRoutePath } from '../login/loginRoutes'
import { refreshUserProfile } from './profileSync'
import { userService } from './UserService'

/** Binds a number to the account, or another one after a question. True when one was bound. */
export async function bindOrChangePhone(): Promise<boolean> {
  const users = userService()
  const phone = users.getPhoneNumber()?.replaceAll('+86', '') ?? null
  if (users.hasPhoneNumber()) {
    const title = '确定更改手机号吗'
    const content = `当前绑定的手机号为\n +86 ${users.maskedPhoneNumber()} `
    if (!(await showCustomMessageDialog({ title, content, buttons: 'both' }))) return false
  }
  if (!(await appRouter().push<boolean>(loginRoutePath('bindPhone'), { phone, canPop: true }))) return false
  await refreshUserProfile()
  showToast('绑定成功', { replace: true })
  return true
}
