import type { JsonObject } from '../../../shared/json'
import type { RecordType } from '../../../shared/record'
import { MatchInfoModel, UserProfileModel } from '../../../shared/records/user'
import { DayCounter } from '../../core/DayCounter'
import { getStoreValue, removeStoreValue, StoreBox, setStoreValue } from '../../core/StoreBox'
import { StoredSetting } from '../../core/StoredSetting'
import { single } from '../../core/single'
import { readStoredRecord, whenChanged } from '../../core/stores'

/** Who is signed in and who the partner is, as the server last said. */
export class UserStore extends StoreBox {
  readonly loadUserInfo = whenChanged(this, 'user_info', () => this.read('user_info', UserProfileModel))
  readonly loadFriendInfo = whenChanged(this, 'friend_info', () => this.read('friend_info', UserProfileModel))
  /** The bill editor's friendly words. */
  readonly billBubbleShows = new DayCounter(this, 'bill_bubble_showed_times_date')

  constructor() {
    super('user.store')
  }

  readMatchInfo(): MatchInfoModel | null {
    return this.read('match_info', MatchInfoModel)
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

  /** A stored "null" is an empty record. */
  private read<Value>(key: string, type: RecordType<Value>): Value | null {
    return getStoreValue('', key, this) === 'null' ? type.fromJson({}) : readStoredRecord(this, key, type)
  }
}

export const userStore = single(() => new UserStore())

/** The book that this window shows. Another window may have stored the next one already. */
export const shownBook = single(() => ({ id: userStore().readMatchInfo()?.id ?? 0 }))

/** The beginning or the end of a match that nobody has seen yet, as JSON text. */
export const matchedWhenAppKilledSetting = single(
  () => new StoredSetting<string>(userStore(), 'matchedWhenAppKilled', '{}'),
)
