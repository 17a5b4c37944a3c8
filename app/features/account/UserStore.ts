import type { JsonObject } from '../../../shared/json'
import { MatchInfoModel, UserProfileModel } from '../../../shared/records/user'
import { removeStoreValue, StoreBox, setStoreValue } from '../../core/StoreBox'
import { single } from '../../core/single'
import { readStoredRecord } from '../../core/stores'

/** Who is signed in and who the partner is, as the server last said. */
export class UserStore extends StoreBox {
  constructor() {
    super('user.store')
  }

  loadUserInfo(): UserProfileModel | null {
    return readStoredRecord(this, 'user_info', UserProfileModel)
  }

  loadFriendInfo(): UserProfileModel | null {
    return readStoredRecord(this, 'friend_info', UserProfileModel)
  }

  readMatchInfo(): MatchInfoModel | null {
    return readStoredRecord(this, 'match_info', MatchInfoModel)
  }

  saveUserInfo(profile: UserProfileModel): void {
    setStoreValue(UserProfileModel.toJson(profile), 'user_info', this)
  }

  saveUserInfoJson(json: JsonObject): void {
    this.saveUserInfo(UserProfileModel.fromJson(json))
  }

  saveFriendInfoJson(json: JsonObject): void {
    setStoreValue(UserProfileModel.toJson(UserProfileModel.fromJson(json)), 'friend_info', this)
  }

  saveMatchInfo(json: JsonObject): void {
    setStoreValue(json, 'match_info', this)
  }

  saveMatchTime(time: string): void {
    setStoreValue(time, 'match_time', this)
  }

  clearPartnerData(): void {
    for (const key of ['friend_info', 'match_time', 'match_info']) removeStoreValue(key, this)
  }
}

export const userStore = single(() => new UserStore())
