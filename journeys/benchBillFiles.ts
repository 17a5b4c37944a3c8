import type { Phone } from './Phone'

const bills = 10_000

/** From the tap on "开始导入" to the list of the bills, and from "导入" to the home page. */
export async function measureBillFile(phone: Phone): Promise<{ read: number; saved: number }> {
  const { page } = phone
  const lines = Array.from({ length: bills }, (_, index) => {
    const day = String((index % 28) + 1).padStart(2, '0')
    return `2025-03-${day} 12:00,支出,,${index}.50,第${index}个早饭`
  })
  const buffer = Buffer.from(['日期,类型,分类,金额,备注', ...lines].join('\n'))
  await phone.openLocation('/import')
  await phone.chooseFiles(() => phone.tap('文件导入'), { name: 'bills.csv', mimeType: 'text/csv', buffer })
  await phone.button('鲨鱼记账').click()
  await phone.button('取消选择').waitFor()
  const start = performance.now()
  await phone.button('开始导入').click()
  await page.getByText(`本次账单导入支出${bills}笔`).waitFor({ timeout: 60_000 })
  const read = performance.now() - start
  await page.waitForTimeout(600)
  const tapped = performance.now()
  await phone.button('导入').click()
  await page.getByRole('main', { name: '首页' }).waitFor({ timeout: 60_000 })
  return { read, saved: performance.now() - tapped }
}
