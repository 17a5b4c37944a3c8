import type { BillTabType } from '../../../shared/records/bill'
import { appRouter } from '../../core/router'

/** `from` names the place that opened it. */
export async function openCategorySettings(tab: BillTabType, from: string): Promise<void> {
  await appRouter().push('/bill/bill_category_setting_page', { tabType: tab.value, from })
}

/** The bills of a category that is to be deleted. */
export async function openCategoryDataTransfer(typeId: number): Promise<void> {
  await appRouter().push('/bill/bill_category_transferdata_page', { typeId })
}
