import { expect, test } from 'vitest'
import { BaseViewModel } from '../../core/BaseViewModel'
import { appRouter } from '../../core/router'
import { setStoreValue } from '../../core/StoreBox'
import { answerCalls } from '../../net/testing'
import { userStore } from '../account/UserStore'
import { checkAssistantGoal } from './checkAssistantGoal'

test('the guide comes by itself once, to whoever is not new and has no goal', async () => {
  let exists: unknown = 'no'
  let isOnTop = false
  let opened = 0
  const calls = answerCalls({ 'GET /api/assistant/exists': () => ({ exists }) })
  appRouter().replacePageOf = async () => {
    opened += Number(isOnTop)
    return isOnTop
  }
  const start = () => checkAssistantGoal(new BaseViewModel())
  userStore().saveUserInfoJson({ id: 7 })
  setStoreValue(true, 'is_new_user', userStore())
  await start()
  expect(calls).toHaveLength(0)
  setStoreValue(false, 'is_new_user', userStore())
  await start()
  exists = true
  await start()
  exists = false
  // Another page had come over it: the next start asks again.
  await start()
  isOnTop = true
  await start()
  await start()
  expect([calls.length, opened]).toEqual([4, 1])
})
