import { logService } from '../../host/LogService'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { userService } from './UserService'

/** Sends the app's log to the people who run it. Before a sign-in it is kept under the phone's id. */
export async function uploadUserLog(): Promise<void> {
  const uid = userService().currentUserId()
  const isSent = await whileLoading(
    () => logService().uploadLogs(uid === null ? {} : { uid }),
    '上传中...',
  ).then(
    () => true,
    () => false,
  )
  showToast(isSent ? '上传成功' : '上传失败，请稍后重试', { replace: true })
}
