import { appEventBus } from '../../core/AppEventBus'
import { launchSourceService } from '../../core/launchSource'
import { single } from '../../core/single'
import { connectivityService } from '../../host/ConnectivityService'
import { hasExited } from '../../host/exitApp'
import { userService } from '../account/UserService'
import { LiveStreamOpenedEvent } from './liveMessages'
import type { MQService } from './MQService'

/** ms */
const pauseBehindHome = 5000

const loading = single(() => ({ queue: null as Promise<MQService> | null }))

async function load(): Promise<MQService> {
  const { mqService } = await import('./MQService')
  mqService().initMQService()
  return mqService()
}

/** Its code comes at the first use. */
export function messageQueue(): Promise<MQService> {
  const state = loading()
  state.queue ??= load().catch((error) => {
    state.queue = null
    throw error
  })
  return state.queue
}

/** For what ends or follows something: before its first login, which sees how things stand then, there is nothing to do. */
export function tellMessageQueue(tell: (queue: MQService) => unknown): void {
  void loading().queue?.then(tell, () => {})
}

/** Whoever is signed in is connected, also later, when the network returns. */
export function followMessageQueue(): void {
  const { isOnline } = connectivityService()
  isOnline.subscribe(() => isOnline.value && void connectMessageQueue())
  // A phone that started without the server hears of it here first.
  appEventBus().subscribeEvent(LiveStreamOpenedEvent, () => void connectMessageQueue(), 'mq-service')
}

/** Nothing when nobody is signed in. The home page comes first, and may rest. */
export async function connectMessageQueue(): Promise<void> {
  await launchSourceService().homeRests
  await new Promise((rested) => setTimeout(rested, pauseBehindHome))
  const isWanted = () => userService().isLoggedIn() && !hasExited.value
  if (!isWanted()) return
  const queue = await messageQueue().catch(() => null)
  if (isWanted()) void queue?.loginStoredUser()
}
