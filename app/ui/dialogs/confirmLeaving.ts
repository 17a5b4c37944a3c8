import { showCustomMessageDialog } from './CustomMessageDialog'

/** Asked where what somebody has typed would be lost. */
export async function confirmLeaving(): Promise<boolean> {
  const leaves = await showCustomMessageDialog({
    title: '是否确认退出',
    content: '退出后，所编辑内容不会被修改保存',
    buttons: 'both',
  })
  return leaves === true
}
