import { expect, test, vi } from 'vitest'
import { ButlerInfo } from '../../../shared/records/butler'
import { appEventBus } from '../../core/AppEventBus'
import { host } from '../../host/bridge'
import { answerCalls } from '../../net/testing'
import { userStore } from '../account/UserStore'
import { butlerService } from './ButlerService'
import { ButlerV2ViewModel } from './ButlerV2ViewModel'
import { ImViewModel } from './conversation/ImViewModel'
import { ButlerEggViewModel } from './egg/ButlerEggViewModel'
import { ButlerChangedEvent } from './events'

test('an egg keeps its stage until it has cracked, also below another page', async () => {
  host.provide('lifecycle', { watch: () => {}, current: () => 'resumed' })
  host.provide('keyboard', { watch: () => {}, current: () => ({ height: 0, covers: 0 }) })
  userStore().saveUserInfoJson({ id: 1 })
  const butler = { phase: 0 }
  answerCalls({ 'GET /api/keeper': () => butler })
  const page = new ButlerV2ViewModel()
  page.initViewModel()
  const settled = () => vi.waitFor(() => new Promise((done) => setTimeout(done)))
  const become = async (phase: number) => {
    butler.phase = phase
    const told = await butlerService().fetchButlerState()
    appEventBus().fireEvent(new ButlerChangedEvent(told ?? ButlerInfo.fromJson({}), true))
    await settled()
    return page.stage.valueOrNull
  }
  expect(await become(0)).toBeNull()
  const egg = await become(1)
  expect(egg).toBeInstanceOf(ButlerEggViewModel)
  expect(await become(2)).toBe(egg)
  expect(await become(3)).toBeInstanceOf(ImViewModel)
  page.disposeViewModel()
})
