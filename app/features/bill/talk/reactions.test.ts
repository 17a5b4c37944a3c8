import { expect, test } from 'vitest'
import { FlowReactionModel } from '../../../../shared/records/bill'
import { answerCalls } from '../../../net/testing'
import { BillEmojiService } from './BillEmojiService'
import { BubbleFrom } from './BubbleFrom'
import { arrivalsOf, layOutReactions } from './reactions'

/** "1 2 1": three reactions, of one user, of two, of one. Each is named by its place. */
function rowsOf(users: string, width: number) {
  const reactions = Array.from(users.replaceAll(' ', ''), (count, index) => ({
    ...FlowReactionModel.fromJson({}),
    id: String(index),
    user_ids: count === '2' ? [1, 2] : [1],
  }))
  return layOutReactions(reactions, width)
}

// A chip takes 62 points, or 80 with two users, the add button 36, and 8 lie between them.
test.each([
  ['', 200, [], false],
  ['1', 106, [1], true],
  ['1', 105, [1], false],
  ['1 1 1', 202, [3], false],
  ['1 1 2', 219, [2, 1], true],
  ['2 1', 70, [1, 1], false],
])('the reactions "%s" on %i points stand in rows of %j', (users, width, counts, isAddInline) => {
  const layout = rowsOf(users, width)
  expect([layout.rows.map((row) => row.length), layout.isAddInline]).toEqual([counts, isAddInline])
})

test.each([
  ['the first one', '', '1', 200, '', null],
  ['one that takes the place of the add button', '1', '1 1', 200, '', '1'],
  ['a new row below the add button', '1 1', '1 1 1', 176, '1 appear', '2'],
  ['a new row where the add button stood', '1 1', '1 1 1', 140, '', null],
  ['a new row that leaves the add button no room', '1', '1 1', 80, '1 appear', null],
  ['one that goes', '1 1', '1', 200, '', null],
  ['one that takes its row along', '1 1', '1', 80, '1 disappear', null],
])('%s', (_, before, after, width, moving, newChip) => {
  const { rowAnimations, ...arrivals } = arrivalsOf(rowsOf(before, width), rowsOf(after, width))
  expect(Array.from(rowAnimations, ([row, { name }]) => `${row} ${name}`).join()).toBe(moving)
  expect(arrivals).toEqual({ newChip })
})

test('a chip that is tapped again after a lost answer is not left again', async () => {
  let answer: object = { code: -1, data: null, msg: '' }
  const calls = answerCalls({ 'PUT /api/flows/reaction/7/3/flow_list': () => answer })
  const service = new BillEmojiService()
  const tap = (...user_ids: number[]) =>
    service.updateFlowReaction(7, { ...FlowReactionModel.fromJson({}), id: '3', user_ids }, BubbleFrom.home)
  await tap(22)
  // It has been loaded meanwhile: this tap takes it back.
  await tap(22, 11)
  answer = {}
  for (const _ of [1, 2]) await tap(22)
  const [first, back, again, next] = calls.map(({ headers }) => headers['X-Request-ID'])
  expect(again).toBe(first)
  expect(new Set([first, back, next]).size).toBe(3)
})
