import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { addDays, formatDate } from '../../shared/dates'
import { writeWhole } from '../core/dataFolder'

const coupons = [
  { name: '午餐红包', image: 'hamburger.svg', description: '满20减8' },
  { name: '奶茶第二杯半价', image: 'bubble-tea.svg', description: '每周三可用' },
]

/** They stand in the operator's file. One that has some already stays as it is. */
export function addSampleCoupons(dataFolder: string): void {
  const path = join(dataFolder, 'settings.json')
  const settings = JSON.parse(readFileSync(path, 'utf8'))
  if (settings.coupons?.length > 0) return
  const today = formatDate(new Date())
  const common = { android_link: 'https://example.com/', start_time: today, end_time: addDays(today, 30) }
  settings.coupons = coupons.map((coupon) => ({ ...coupon, ...common }))
  writeWhole(path, JSON.stringify(settings, null, 2))
}
