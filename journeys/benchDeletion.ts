import type { Phone } from './Phone'
import type { World } from './world'

const billsMoved = 10_000

/** From the tap that confirms the transfer to the word that the bills have moved. */
export async function measureDeletion(world: World, phone: Phone): Promise<number> {
  world.runCommand('sample', 'fill-category', '13800000001', String(billsMoved))
  await phone.openLocation('/bill/bill_category_setting_page')
  await phone.tap('停用 旧账一')
  await phone.tap('删除 旧账一')
  await phone.answer('转移数据')
  await phone.page.getByRole('checkbox').first().waitFor({ timeout: 60_000 })
  await phone.tap('全选')
  await phone.tap('下一步')
  await phone.page.getByRole('main', { name: '选择转入类目' }).getByRole('button', { name: '其他' }).click()
  const start = performance.now()
  await phone.tap('确认转移')
  await phone.page.getByText('数据转移成功').waitFor({ timeout: 60_000 })
  return performance.now() - start
}
