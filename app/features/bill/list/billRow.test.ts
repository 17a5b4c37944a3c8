import { beforeEach, expect, test } from 'vitest'
import { BillFlowModel } from '../../../../shared/records/bill'
import { userStore } from '../../account/UserStore'
import { signedAmount, subtitleOf, titleOf } from './billRowTexts'
import { splitTitle } from './splitTitle'

beforeEach(() => {
  userStore().saveUserInfoJson({ id: 11, nickname: '安娜' })
  userStore().saveFriendInfoJson({ id: 22, nickname: '小本' })
})

test.each([
  [
    { flow_type: 'expense', remark: '早饭', amount_type: '餐饮', amount_user: 11, action_uid: 22 },
    ['早饭', '3.5 · 安娜 支出 (帮)', '-¥12.50'],
  ],
  [{ flow_type: 'store', amount_user: 22, action_uid: 22 }, ['存钱计划', '3.5 · 小本 攒钱 ', '+¥12.50']],
  [
    { flow_type: 'record', amount: -300, from: 12_345_600, to: 100, amount_type: '余额' },
    ['余额', '3.5 · 共同 ¥123456 调整至 ¥1 ', '-¥3.00'],
  ],
  [{ flow_type: 'transfer', amount: -1250, amount_type: '转账' }, ['转账', '3.5 · 共同 转账 ', '-¥12.50']],
  [{ flow_type: 'expense', amount: 0, amount_type: '餐饮' }, ['餐饮', '3.5 · 共同 支出 ', '-¥0.00']],
])('%o reads %j', (values, texts) => {
  const bill = BillFlowModel.fromJson({ amount: 1250, flow_time: '2026-03-05 09:07', ...values })
  expect([titleOf(bill), subtitleOf(bill, 'dayAndOwner'), signedAmount(bill)]).toEqual(texts)
})

test('the time of a bill, also when it has none that can be read', () => {
  const at = (flow_time: string) => subtitleOf(BillFlowModel.fromJson({ flow_time }), 'time')
  expect([at('2026-03-05 09:07'), at('soon')]).toEqual(['09:07', '00:00'])
})

const ten = (text: string) => Array.from(text.replaceAll('👨‍👩‍👧', '家')).length * 10
test.each([
  ['早饭', 20, ['早饭', '']],
  ['早饭和午饭', 25, ['早饭', '和午饭']],
  ['👨‍👩‍👧去公园', 12, ['👨‍👩‍👧', '去公园']],
  ['早饭', 5, ['早', '饭']],
])('"%s" on lines of %i points', (title, width, lines) => {
  expect(splitTitle(title, width, ten)).toEqual(lines)
})
