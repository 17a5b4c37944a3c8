import { bytesFromBase64 } from '../../shared/base64'
import { FlowType } from '../../shared/records/bill'
import { categoriesForType } from '../../shared/records/category'
import { getLogger } from '../core/log'
import { readAppTypesConfig } from '../features/category/categoryConfig'
import { apiPost } from '../net/apiRequest'

const text = (value: string) => value
const amount = (value: string) => (/^\d{1,9}(\.\d{1,2})?$/.test(value) ? value : undefined)
const whole = (value: string) => (/^-?\d+$/.test(value) ? Number(value) : undefined)

/** What a link may say of a new bill. Anything else, such as the id of a bill that exists, stays outside. */
const billParameters: Record<string, (value: string) => string | number | undefined> = {
  money: amount,
  type: text,
  time: text,
  flowTime: text,
  amountType: text,
  icon: text,
  amountTypeId: whole,
  amountTypeIcon: text,
  belongType: whole,
  linkedAccout: text,
  linkedAccountId: whole,
  linkedAccountIcon: text,
  remark: text,
}

/** The arguments of the bill editor. What can't be read is left out. */
export function newBillFromLink(query: URLSearchParams): Record<string, unknown> {
  const given = Object.entries(billParameters).map(
    ([key, read]) => [key, read(query.get(key) ?? '')] as const,
  )
  return {
    ...Object.fromEntries(given.filter(([key, value]) => query.has(key) && value !== undefined)),
    ...categoryNamed(query.get('amountType'), query.get('type') === '1' ? FlowType.income : FlowType.expense),
    auto: true,
  }
}

/** The phone knows categories by their names; their ids differ from book to book. */
export function categoryNamed(name: string | null, type: FlowType): object {
  const config = readAppTypesConfig()
  const category = config && categoriesForType(config, type).active.find((one) => one.name === name)
  return category ? { amountTypeId: category.id, amountTypeIcon: category.icon } : {}
}

/** The text that the shortcut has read from a payment goes to the server, which learns from it. */
export async function reportAutoRecordContent(query: URLSearchParams): Promise<void> {
  const content = query.get('content')
  if (content === null) return
  const { isSuccess } = await apiPost('/api/auto/log', { os: 'android', text: content }, null, {
    isAsked: false,
  })
  // In a link "+" stands for a space.
  const base64 = content.replaceAll('\\n', '').replaceAll(' ', '+')
  const readable = new TextDecoder().decode(bytesFromBase64(base64))
  getLogger('AppLog').info(`上报原始自动记账识别结果: ${isSuccess}, 内容：${readable}`)
}
