import { GenderType, longestNickname, nicknameWeight } from '../../../shared/records/user'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { requestPatch } from '../../net/apiRequest'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { chooseAvatar } from './chooseAvatar'
import { chooseBirthday } from './chooseBirthday'
import { chooseGender } from './chooseGender'
import { userService } from './UserService'
import { userStore } from './UserStore'

/** The first profile of a new user, wherever it is asked for. */
export class ProfileForm extends BaseViewModel {
  readonly avatar = new Observable('')
  readonly nickname = new Observable('')
  private fittingName = ''
  private givenName = ''
  readonly gender = new Observable<GenderType>(GenderType.uknown)
  readonly birthday = new Observable('')

  override initViewModel(): void {
    const user = userService().getUserInfo()
    this.avatar.value = user?.avatar ?? ''
    this.givenName = user?.nickname ?? ''
    this.typeNickname(this.givenName)
    this.gender.value = GenderType.members[user?.gender ?? 0] ?? GenderType.uknown
    this.watchObservables([this.avatar, this.nickname, this.gender, this.birthday])
  }

  /** Still the name that the account came with. */
  get hasGivenName(): boolean {
    return this.nickname.value === this.givenName
  }

  /** An edit that would make the name too long is refused. Letters that are still to become a character don't count. */
  typeNickname(text: string, isComposing = false): void {
    if (!isComposing && nicknameWeight(text) <= longestNickname) this.fittingName = text
    this.nickname.value = isComposing ? text : this.fittingName
  }

  async chooseProfileAvatar(): Promise<void> {
    const avatar = await chooseAvatar()
    if (avatar) this.avatar.value = avatar
  }

  async chooseProfileGender(): Promise<void> {
    const gender = await chooseGender(this.gender.value)
    if (gender !== GenderType.uknown) this.gender.value = gender
  }

  async chooseProfileBirthday(): Promise<void> {
    const day = await chooseBirthday(this.birthday.value)
    if (day) this.birthday.value = day
  }

  /** False when there is no name, or the server didn't take it; the person was told. */
  async saveProfile(): Promise<boolean> {
    const nickname = this.nickname.value
    if (nickname.trim() === '') {
      showToast('昵称不可为空')
      return false
    }
    // What wasn't asked for, such as a birthday chosen on another phone, stays.
    const sent = {
      ...(this.avatar.value && { avatar: this.avatar.value }),
      ...(this.birthday.value && { birthday: this.birthday.value }),
      nickname,
      gender: this.gender.value.position,
    }
    const reply = await whileLoading(() => requestPatch('/api/user/profile', { ...sent, is_register: true }))
    const stored = userStore().loadUserInfo()
    if (reply.isSuccess && stored) userStore().saveUserInfo({ ...stored, ...sent })
    return reply.isSuccess
  }
}
