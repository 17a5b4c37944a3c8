import { fittingNickname, GenderType, type UserProfileModel } from '../../../shared/records/user'
import { appEventBus } from '../../core/AppEventBus'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { requestPatch } from '../../net/apiRequest'
import { showToast } from '../../ui/toast'
import { bindOrChangePhone } from './bindPhone'
import { chooseAvatar } from './chooseAvatar'
import { chooseBirthday } from './chooseBirthday'
import { chooseGender } from './chooseGender'
import { UserInfoChangedEvent, UserProfileRefreshedEvent } from './events'
import { refreshUserProfile } from './profileSync'
import { userService } from './UserService'
import { userStore } from './UserStore'

const genderOf = (user: UserProfileModel | null) => GenderType.members[user?.gender ?? 0] ?? GenderType.uknown

const profileOf = (user: UserProfileModel | null) => ({
  avatar: user?.avatar ?? '',
  nickname: user?.nickname ?? '',
  birthday: user?.birthday ?? '',
  gender: genderOf(user).position,
})
type Profile = ReturnType<typeof profileOf>

/** One's own profile. Each change goes to the server at once, and nothing else with it. */
export class PersonalInfoViewModel extends BaseViewModel {
  readonly avatar = new Observable('')
  readonly nickname = new Observable('')
  readonly gender = new Observable<GenderType>(GenderType.uknown)
  readonly birthday = new Observable('')
  readonly phone = new Observable(userService().maskedPhoneNumber())
  /** As the page has taken it over last. */
  private stored = profileOf(null)
  /** The name that the server has, or is being told. */
  private sentNickname = ''
  private refusedNickname: string | null = null
  private wasToldTooLong = false

  override initViewModel(): void {
    this.showStored()
    this.watchObservables([this.avatar, this.nickname, this.gender, this.birthday, this.phone])
    const show = () => this.showStored()
    this.keep(
      appEventBus().subscribeEvent(UserProfileRefreshedEvent, show, 'personalInfoRefreshUserInfo'),
      appEventBus().subscribeEvent(UserInfoChangedEvent, show, 'personalInfoUserState'),
    )
  }

  /** Another window may have saved something. What was changed here and isn't saved yet stays. */
  private showStored(): void {
    const user = userService().getUserInfo()
    const unsaved = this.unsaved()
    this.stored = profileOf(user)
    if (unsaved.avatar === undefined) this.avatar.value = this.stored.avatar
    if (unsaved.birthday === undefined) this.birthday.value = this.stored.birthday
    if (unsaved.gender === undefined) this.gender.value = genderOf(user)
    if (unsaved.nickname === undefined) {
      this.nickname.value = this.stored.nickname
      this.sentNickname = this.stored.nickname
    }
    this.phone.value = userService().maskedPhoneNumber()
  }

  private unsaved(): Partial<Profile> {
    const shown: Profile = {
      avatar: this.avatar.value,
      nickname: this.nickname.value,
      birthday: this.birthday.value,
      gender: this.gender.value.position,
    }
    const isChanged = ([name, value]: [string, unknown]) => value !== this.stored[name as keyof Profile]
    return Object.fromEntries(Object.entries(shown).filter(isChanged))
  }

  /** The field may still have the focus when the page goes. What was refused already needs no second word. */
  override disposeViewModel(): void {
    if (this.nickname.value !== this.refusedNickname) void this.confirmNickname()
    super.disposeViewModel()
  }

  typeNickname(text: string): void {
    this.nickname.value = text
  }

  /** Whichever way the field is left. */
  async confirmNickname(): Promise<void> {
    const fitting = fittingNickname(this.nickname.value)
    if (fitting !== this.nickname.value) {
      if (!this.wasToldTooLong) showToast('昵称最多6个字符')
      this.wasToldTooLong = true
      this.nickname.value = fitting
    }
    if (fitting !== this.sentNickname) await this.saveUserProfile()
  }

  async changeAvatar(): Promise<void> {
    const avatar = await chooseAvatar()
    if (!avatar) return
    this.avatar.value = avatar
    await this.saveUserProfile()
  }

  async changeGender(): Promise<void> {
    const gender = await chooseGender(this.gender.value)
    if (gender === GenderType.uknown || gender === this.gender.value) return
    this.gender.value = gender
    await this.saveUserProfile()
  }

  async changeBirthday(): Promise<void> {
    const day = await chooseBirthday(this.birthday.value)
    if (!day || day === this.birthday.value) return
    this.birthday.value = day
    await this.saveUserProfile()
  }

  async changePhone(): Promise<void> {
    await bindOrChangePhone()
  }

  /** After a failure the new values stay on the page, and go along with the next change. */
  private async saveUserProfile(): Promise<void> {
    const nickname = this.nickname.value
    if (nickname === '') {
      this.refusedNickname = nickname
      showToast('昵称不能为空')
      return
    }
    const before = this.sentNickname
    this.sentNickname = nickname
    const profile = this.unsaved()
    const reply = await requestPatch('/api/user/profile', profile)
    if (!reply.isSuccess) {
      if (this.sentNickname === nickname) this.sentNickname = before
      this.refusedNickname = nickname
      return
    }
    void refreshUserProfile()
    const stored = userStore().loadUserInfo()
    if (stored) userStore().saveUserInfo({ ...stored, ...profile })
    appEventBus().fireEvent(new UserInfoChangedEvent())
  }
}
