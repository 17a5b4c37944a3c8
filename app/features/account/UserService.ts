import { parseLocalDateTime } from '../../../shared/dates'
import type { UserProfileModel } from '../../../shared/records/user'
import { single } from '../../core/single'
import { maskedPhoneNumber } from './phoneNumber'
import { userStore } from './UserStore'

/** Answers who is signed in and who the partner is. It holds nothing itself: every answer is read anew. */
export class UserService {
  getUserInfo(): UserProfileModel | null {
    return userStore().loadUserInfo()
  }

  getFriendInfo(): UserProfileModel | null {
    return userStore().loadFriendInfo()
  }

  isLoggedIn(): boolean {
    return (this.getUserInfo()?.id ?? 0) >= 1
  }

  /** With a person, or with the mascot while its term runs. */
  isMatched(): boolean {
    const friend = this.getFriendInfo()
    return friend !== null && !(friend.is_virtual && friend.is_expired)
  }

  hasRealPartner(): boolean {
    return this.getFriendInfo()?.is_virtual === false
  }

  isPartnerVirtual(): boolean {
    return this.getFriendInfo()?.is_virtual ?? false
  }

  getPhoneNumber(): string | null {
    return this.getUserInfo()?.phone || null
  }

  hasPhoneNumber(): boolean {
    return this.getPhoneNumber() !== null
  }

  maskedPhoneNumber(): string | null {
    return maskedPhoneNumber(this.getPhoneNumber())
  }

  /** None when nobody is stored, 0 for a profile without an id. */
  currentUserId(): number | null {
    const user = this.getUserInfo()
    return user && (user.id ?? 0)
  }

  /** When the signed-in user registered, where that is known. */
  userCreatedAt(): Date | null {
    return parseLocalDateTime(this.getUserInfo()?.registered_at ?? '')
  }

  isCurrentUserId(id: number | null): boolean {
    const user = this.getUserInfo()
    return user !== null && user.id === id
  }

  ownOrPartnerProfile(id: number | null): UserProfileModel | null {
    return this.isCurrentUserId(id) ? this.getUserInfo() : this.getFriendInfo()
  }

  /** The same for the owner of a bill: nobody for a shared one. */
  profileForUserId(id: number | null): UserProfileModel | null {
    return id === null ? null : this.ownOrPartnerProfile(id)
  }
}

export const userService = single(() => new UserService())
