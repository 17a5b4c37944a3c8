import { describe, expect, test } from 'vitest'
import { formatDate } from '../dates'
import { formatPlaceholders } from '../placeholders'
import {
  BillFlowModel,
  BillFlowRequest,
  EmojiTextListModel,
  FlowType,
  flowTypeFromValue,
  MonthSummaryModel,
} from './bill'
import { AppTypesConfig, categoryImageByName } from './category'
import { parseTMMessage, TMMessage } from './message'
import { ReceiptModel } from './receipt'
import { nicknameWeight, UserProfileModel } from './user'

describe('bills', () => {
  test('an empty object is an empty bill', () => {
    const bill = BillFlowModel.fromJson({})
    expect(bill).toMatchObject({ id: 0, amount: 0, amount_user: null, auto: false, images: [], comments: [] })
    expect(BillFlowModel.toJson(bill)).toMatchObject({ amount_user: null, auto: false })
    expect(BillFlowModel.toJson({ ...bill, tempId: 'x', from: 3 })).not.toHaveProperty('tempId')
    expect(Object.keys(BillFlowRequest.toJson(BillFlowRequest.fromJson({})))).toHaveLength(17)
  })

  test('strict values are refused when they have another type, lenient ones read as empty', () => {
    expect(() => BillFlowModel.fromJson({ amount: '12' })).toThrow('"amount"')
    expect(() => BillFlowModel.fromJson({ comments: [1] })).toThrow('"comments"')
    const bill = BillFlowModel.fromJson({
      flow_time: 12,
      comments: [{ id: 7, text: '好' }],
      reactions: [{ user_ids: '3' }],
    })
    expect(bill).toMatchObject({
      flow_time: '',
      comments: [{ id: '', text: '好' }],
      reactions: [{ user_ids: [] }],
    })
  })

  test('a day without a list differs from a day with an empty one', () => {
    const month = MonthSummaryModel.fromJson({ list: [{ date: '2024-05-01' }, { list: [{ id: 1 }] }] })
    expect(month.list).toMatchObject([{ date: '2024-05-01', list: null }, { list: [{ id: 1 }] }])
    expect(MonthSummaryModel.fromJson(MonthSummaryModel.toJson(month))).toEqual(month)
  })

  test('an emoji that can not be read is left out', () => {
    const { list } = EmojiTextListModel.fromJson({ list: [{ emoji: '👍', text: '赞' }, '👍'] })
    expect(list).toEqual([{ emoji: '👍', text: '赞' }])
    expect(EmojiTextListModel.fromJson({}).list).toBeNull()
  })

  test('a bill as a request has its own day, or today when it has none', () => {
    const bill = BillFlowModel.fromJson({ id: 7, amount: 5, datetime: '2026-12-05', remark: '面' })
    const request = BillFlowRequest.fromFlow(bill)
    expect(request).toMatchObject({ id: '7', amount: 5, date: '2026-12-05', remark: '面' })
    expect(request.flow_time).toBe('2026-12-05 00:00')
    const today = formatDate(new Date())
    expect(BillFlowRequest.fromFlow({ ...bill, datetime: 'soon' }).date).toBe(today)
  })

  test('kinds by their value', () => {
    expect(flowTypeFromValue('store')).toBe(FlowType.store)
    expect(flowTypeFromValue('gift')).toBe(FlowType.income)
    expect(String(FlowType.expense)).toBe('FlowType.expense')
  })
})

test('a receipt without a side reads it as unset; a side without its lines is refused', () => {
  const receipt = ReceiptModel.fromJson({ date: '2026-12-05', self_detail: { amounts: [], income: 5 } })
  expect(receipt.self_detail).toEqual({ amounts: [], income: 5, expense: 0, balance: 0 })
  expect(ReceiptModel.toJson(receipt)).toMatchObject({ other_detail: { amounts: null, balance: null } })
  expect(() => ReceiptModel.fromJson({ self_detail: { balance: 10 } })).toThrow('"amounts"')
  const uncounted = { amounts: [{ amount_type: '餐饮' }] }
  expect(() => ReceiptModel.fromJson({ match_detail: uncounted })).toThrow('"count"')
})

test('categories: pictures come from the second form first, then from the third', () => {
  expect(() => AppTypesConfig.fromJson({ types: [] })).toThrow('"types"')
  const config = AppTypesConfig.fromJson({
    types_v2: { expense: [{ 餐饮: { image: 'v2' } }] },
    types_v3: { income: { active: [{ id: '7', name: '工资', icon: 'v3', custom: 'true' }] } },
  })
  expect(config.types_v3.income.active[0]).toMatchObject({ id: 0, custom: false })
  expect(['餐饮', '工资', '别的'].map((name) => categoryImageByName(config, name))).toEqual([
    'v2',
    'v3',
    null,
  ])
})

test.each([
  ['{"type": 2, "data": {"matched": true}}', 'match', { matched: true }],
  ['{"type": 2}', 'match', { matched: false }],
  ['{"type": 4, "data": {"flow_id": "12"}}', 'billState', { flow_id: 0 }],
  ['{"type": "3"}', 'unknown', {}],
  ['{"type": 99}', 'unknown', {}],
])('the message %s is of the kind %s', (text, kind, body) => {
  const message = parseTMMessage(text)
  expect(message.type.name).toBe(kind)
  expect(message.body).toEqual(body)
  expect(message.msgId).toMatch(/^[0-9a-f]{32}$/)
})

test('a message keeps what stands at its top level, and is written with its body as text', () => {
  const message = TMMessage.fromJson({ type: 4, data: { flow_id: 7 }, planId: 3, msg_id: 'm' })
  expect(message.raw.planId).toBe(3)
  const [first, second] = [message.toJsonText(), message.toJsonText()].map((text) => JSON.parse(text))
  expect(first).toMatchObject({ msg_type: 4, data: '{"flow_id":7}' })
  expect(first.msg_id).not.toBe(second.msg_id)
  expect(() => parseTMMessage('[1]')).toThrow()
  expect(() => parseTMMessage('{"msg_id": 5}')).toThrow()
})

test('a profile with wrong types reads as one without them', () => {
  const profile = UserProfileModel.fromJson({ id: '12', gender: 1.5, is_virtual: 'true', other: 1 })
  expect(profile).toMatchObject({ id: null, gender: null, is_virtual: false, expired_at: '' })
  expect(profile).not.toHaveProperty('other')
})

test.each([
  ['abc', 3],
  ['小啾朵', 6],
  ['a中', 3],
  ['👍🏽', 2],
])('the nickname "%s" weighs %i', (text, weight) => {
  expect(nicknameWeight(text)).toBe(weight)
})

test.each([
  ['/api/flows/%1', [42], '/api/flows/42'],
  ['%2 %1', ['a', 'b'], 'a b'],
  ['%1 and %2', ['x'], 'x and %2'],
  ['%10', ['x'], 'x'],
  ['100% %a', ['x'], '100% %a'],
  ['%1', [], '%1'],
])('the template "%s" with %j gives "%s"', (template, values, text) => {
  expect(formatPlaceholders(template, values)).toBe(text)
})
