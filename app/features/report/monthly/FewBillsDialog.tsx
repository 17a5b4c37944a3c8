import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import screenshot from '../../../ui/pictures/guide-screenshot.svg'
import { openScreenshotEntry } from '../../capture/openScreenshotEntry'

/** A month with so few bills tells nothing. Screenshots bring many of them at once. */
const source = 'AI报告不足10条弹窗'

export async function showFewBillsDialog(): Promise<void> {
  const isWanted = await showCustomMessageDialog({
    title: '本月账单不足10条',
    content: (
      <>
        截图流水账单列表，快速导入近期账单
        <img src={screenshot} alt="" width="100%" height={120} style={{ marginTop: 12 }} />
      </>
    ),
    confirmText: '截图导入',
    buttons: 'both',
  })
  if (isWanted !== false) await openScreenshotEntry(source, source)
}
