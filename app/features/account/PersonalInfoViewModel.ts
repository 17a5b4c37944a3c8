import { fittingNickname, GenderType } from '../../../shared/records/user'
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

/** One's own profile. Each change goes to the server at once. */
export class PersonalInfoViewModel extends BaseViewModel {
  readonly avatar = new Observable('')
  readonly nickname = new Observable('')
  readonly gender = new Observable<GenderType>(GenderType.uknown)
  readonly birthday = new Observable('')
  readonly phone = new Observable(userService().maskedPhoneNumber())
  /** The name that the server has, or is being told. */
  private sentNickname = ''
  private refusedNickname: string | null = null
  private wasToldTooLong = false

  override initViewModel(): void {
    const user = userService().getUserInfo()
    this.avatar.value = user?.avatar ?? ''
    this.nickname.value = user?.nickname ?? ''
    this.sentNickname = this.nickname.value
    this.gender.value = GenderType.members[user?.gender ?? 0] ?? GenderType.uknown
    this.birthday.value = user?.birthday ?? ''
    this.watchObservables([this.avatar, this.nickname, this.gender, this.birthday, this.phone])
    const showPhone = () => {
      this.phone.value = userService().maskedPhoneNumber()
    }
    this.keep(appEventBus().subscribeEvent(UserProfileRefreshedEvent, showPhone, 'personalInfoRefresh'))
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
    const profile = {
      ...(this.avatar.value && { avatar: this.avatar.value }),
      nickname,
      ...(this.birthday.value && { birthday: this.birthday.value }),
      gender: this.gender.value.position,
    }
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
