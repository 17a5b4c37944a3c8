import { useSyncExternalStore } from 'react'
import { generateCompactUuid } from '../../../shared/records/message'
import { appEventBus } from '../../core/AppEventBus'
import { UserProfileRefreshedEvent } from '../account/events'
import { userService } from '../account/UserService'

/** With the end of a match everybody gets another one. */
export const ownMatchCode = () => userService().getUserInfo()?.match_code ?? ''

export const followMatchCode = (redraw: () => void) =>
  appEventBus().subscribeEvent(UserProfileRefreshedEvent, redraw, `${generateCompactUuid()}RefreshUserInfo`)

export const useOwnMatchCode = () => useSyncExternalStore(followMatchCode, ownMatchCode)
