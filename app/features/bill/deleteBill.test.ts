import { expect, test, vi } from 'vitest'
import { BillFlowModel } from '../../../shared/records/bill'
import { answerCalls } from '../../net/testing'
import * as dialogs from '../../ui/dialogs/CustomMessageDialog'
import { confirmDeleteBill, confirmTakingOffAccount } from './deleteBill'

test('a bill that was taken off its account, as its book had ended, can be deleted once the book is back', async () => {
  vi.spyOn(dialogs, 'showCustomMessageDialog').mockResolvedValue(true)
  const calls = answerCalls({ 'DELETE /api/flows/5': {} })
  const bill = BillFlowModel.fromJson({ id: 5, flow_type: 'expense' })
  await confirmTakingOffAccount(bill)
  for (const _ of ['once', 'again']) await confirmDeleteBill(bill)
  await vi.waitFor(() => expect(calls).toHaveLength(3))
  const [first, ...others] = calls.map(({ headers }) => headers['X-Request-ID'])
  expect(others[0]).toBe(others[1])
  expect(others).not.toContain(first)
})
