import { expect, test } from 'vitest'
import { AssistantTaskCenter } from '../../../shared/records/assistant'
import { orderForReveal, orderReceivedFirst } from './taskOrder'

test('collected tasks come first, what was done moves up behind them', () => {
  const list = [
    { title: 'A', status: 0, sort: 1 },
    { title: 'B', status: 2, sort: 5 },
    { title: 'C', status: 2, sort: 2 },
    { title: 'D', status: 1, sort: 0 },
  ]
  const tasks = AssistantTaskCenter.fromJson({ goal: {}, daily_tasks: { list } }).daily_tasks.list
  const titles = [orderReceivedFirst(tasks), orderForReveal(tasks)].map((ordered) =>
    ordered.map(({ title }) => title).join(''),
  )
  expect(titles).toEqual(['CBAD', 'CBDA'])
})
