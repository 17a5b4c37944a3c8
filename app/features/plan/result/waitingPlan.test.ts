import { expect, test, vi } from 'vitest'
import { SavingsPlanModel } from '../../../../shared/records/plan'
import { appEventBus } from '../../../core/AppEventBus'
import { answerCalls } from '../../../net/testing'
import * as dialogs from '../../../ui/dialogs/CustomMessageDialog'
import { userStore } from '../../account/UserStore'
import { imService } from '../../chat/IMService'
import { LiveStreamOpenedEvent } from '../../chat/liveMessages'
import { WaitingPlanVM } from './WaitingPlanVM'

test('whoever waits reads once that the plan is gone, also when the phone was away meanwhile', async () => {
  userStore().saveUserInfoJson({ id: 11 })
  const ask = vi.spyOn(dialogs, 'showCustomMessageDialog').mockResolvedValue(false)
  const plan = { id: 5, user_id: 11, confirm_status: 1 }
  let reply: object = { plan }
  const calls = answerCalls({ 'GET /api/plan/5': () => reply })
  const page = new WaitingPlanVM(SavingsPlanModel.fromJson(plan))
  page.initViewModel()
  await vi.waitFor(() => expect(calls).toHaveLength(1))
  expect([page.title, ask.mock.calls]).toEqual(['等待对方确认', []])

  reply = { code: 1006, data: null, msg: '' }
  appEventBus().fireEvent(new LiveStreamOpenedEvent())
  await vi.waitFor(() => expect(ask).toHaveBeenCalledWith(expect.objectContaining({ title: '计划已经取消' })))
  await imService().onCmdMessage('{"type": 3, "planId": 5, "userId": 22, "state": 3}')
  expect(ask).toHaveBeenCalledOnce()
  page.disposeViewModel()
})
