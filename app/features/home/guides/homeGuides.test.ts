import { expect, test, vi } from 'vitest'
import { setStoreValue } from '../../../core/StoreBox'
import { userStore } from '../../account/UserStore'
import { armHomeGuides, assistantEntranceGuide, dueHomeGuide, homeCardGuide } from './homeGuides'

test('the card comes first, the assistant after it; each goes for good with a tap', () => {
  userStore().saveFriendInfoJson({ id: 22 })
  armHomeGuides()
  expect(dueHomeGuide()).toBe(homeCardGuide())
  homeCardGuide().dismiss()
  expect(dueHomeGuide()).toBe(assistantEntranceGuide())
  assistantEntranceGuide().dismiss()
  expect(dueHomeGuide()).toBeNull()
})

test('who has no partner but the mascot is led to the assistant at once, unless its task is done', () => {
  userStore().saveFriendInfoJson({ id: 22, is_virtual: true })
  expect(dueHomeGuide()).toBeNull()
  armHomeGuides()
  expect(dueHomeGuide()).toBe(assistantEntranceGuide())
  setStoreValue(true, 'is_target_task_money', userStore())
  expect(dueHomeGuide()).toBeNull()
})

test('a guide counts as shown once, however often a page lies over it, and anew when it is armed again', () => {
  const tell = vi.fn()
  armHomeGuides()
  for (let times = 0; times < 2; times += 1) assistantEntranceGuide().announce(tell)
  expect(tell).toHaveBeenCalledTimes(1)
  armHomeGuides()
  assistantEntranceGuide().announce(tell)
  expect(tell).toHaveBeenCalledTimes(2)
})
