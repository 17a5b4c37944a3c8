import { expect, test, vi } from 'vitest'
import { BaseViewModel } from '../../core/BaseViewModel'
import { appRouter } from '../../core/router'
import { setStoreValue } from '../../core/StoreBox'
import { answerCalls } from '../../net/testing'
import { type OverlayEntry, overlayService } from '../../ui/overlay'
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
  // So it does after a dialog, in which somebody may have been typing.
  const overlays = vi.spyOn(overlayService(), 'getSnapshot').mockReturnValue([{} as OverlayEntry])
  await start()
  overlays.mockRestore()
  await start()
  await start()
  expect([calls.length, opened]).toEqual([5, 1])
})
