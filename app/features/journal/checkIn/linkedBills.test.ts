import { expect, test } from 'vitest'
import { BillFlowModel, BillFlowRequest } from '../../../../shared/records/bill'
import { isAllSelected, linkedIds, toggleAllBills, withEditedBill, withoutBill } from './linkedBills'

const aBill = (id: number, changes = {}) =>
  BillFlowModel.fromJson({ id, amount: 100, datetime: '2026-12-05', flow_type: 'expense', ...changes })
const note = { date: '2026-12-05', flows: [aBill(1), aBill(2)], flow_ids: [1] }
const edit = (changes: Partial<BillFlowRequest>, id = 1) => ({
  ...BillFlowRequest.fromFlow(aBill(id)),
  ...changes,
})

test('"all" selects whatever is missing, then nothing; a bill that is gone counts for neither', () => {
  const all = toggleAllBills(note)
  expect([all.flow_ids, isAllSelected(all), toggleAllBills(all).flow_ids]).toEqual([[1, 2], true, []])
  const withGone = { ...note, flow_ids: [1, 2, 99] }
  expect([isAllSelected(withGone), linkedIds(withGone)]).toEqual([true, [1, 2]])
  expect(isAllSelected({ ...note, flow_ids: [1, 99] })).toBe(false)
})

test('the row follows each edit, also one that is taken back, until its bill is deleted', () => {
  const dearer = withEditedBill(note, aBill(1), edit({ amount: 900, amount_user: 22 }))
  expect(dearer.flows?.[0]).toMatchObject({ id: 1, amount: 900, amount_user: 22 })
  const again = withEditedBill(dearer, aBill(1), edit({}))
  expect(again.flows?.[0]).toMatchObject({ amount: 100, amount_user: null })
  expect(withoutBill(again, 1)).toMatchObject({ flows: [{ id: 2 }], flow_ids: [] })
  // A comment is nothing that the row shows.
  expect(withEditedBill(note, aBill(1), edit({ auto: true }))).toBe(note)
})

test('a bill leaves with its day and comes back with it, selected as it was', () => {
  const moved = withEditedBill(note, aBill(1), edit({ date: '2026-12-04' }))
  expect(moved.flows?.map(({ id }) => id)).toEqual([2])
  const back = withEditedBill(moved, aBill(1), edit({}))
  expect([back.flows?.map(({ id }) => id), linkedIds(back)]).toEqual([[1, 2], [1]])
})
