import { writeFileSync } from 'node:fs'
import type { Phone } from './Phone'

const photos = 9
const sizeOfPhoto = 5 * 1024 * 1024

/** From the tap on "提交" to the thanks, with nine photos of 5 MB. They lie in the folder for a while. */
export async function measureReport(phone: Phone, folder: string): Promise<number> {
  const { page } = phone
  // Behind its end a picture may hold anything.
  const photo = Buffer.concat([await page.screenshot({ type: 'jpeg' }), Buffer.alloc(sizeOfPhoto)])
  const files = Array.from({ length: photos }, (_, index) => `${folder}/photo-${index}.jpg`)
  for (const file of files) writeFileSync(file, photo)
  await phone.openLocation('/sop_home/sop_bug_main')
  await page.getByRole('tab', { name: '提交建议' }).click()
  const add = async () => {
    await phone.tap('添加图片或视频')
    await phone.answer('下一步')
  }
  await phone.chooseFiles(add, files)
  await phone.button(`图片 ${photos}`).waitFor()
  await page.getByLabel('请输入详细描述').filter({ visible: true }).fill('九张照片')
  const start = performance.now()
  await phone.button('提交').click()
  await page.getByText('提交成功').waitFor({ timeout: 120_000 })
  return performance.now() - start
}
