import { askForBill } from './askForBill'
import { isBillShown, openBillDetail } from './billDetailArguments'

/** For a link or a notice, which only knows the bill's id. One that shows already isn't opened again. */
export async function openBillDetailById(id: number, { isAutoShowKeyboard = true } = {}): Promise<void> {
  if (isBillShown(id)) return
  const item = await askForBill(id)
  if (item) await openBillDetail({ date: item.datetime, item, source: '推送通知', isAutoShowKeyboard })
}
