import { getStoreValue, type StoreBox, setStoreValue } from '../../core/StoreBox'
import { commonStore } from '../../core/stores'

const key = (userId: number) => `assistant_goal_status_${userId}`

/** 1 or more: this person still has to go through the guide on this phone. */
export const assistantGoalStatus = (userId: number): number => getStoreValue(0, key(userId), commonStore())

export function storeAssistantGoalStatus(box: StoreBox, userId: number, status: number): void {
  setStoreValue(status, key(userId), box)
}
