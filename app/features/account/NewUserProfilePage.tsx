import type { ReactNode } from 'react'
import { GenderType } from '../../../shared/records/user'
import { BottomButtonBar } from '../../ui/buttons'
import cameraBadge from '../../ui/icons/camera-badge.svg'
import next from '../../ui/icons/next.svg'
import birthdayIcon from '../../ui/icons/user-birthday.svg'
import genderIcon from '../../ui/icons/user-gender.svg'
import nicknameIcon from '../../ui/icons/user-nickname.svg'
import { ProfileAvatar } from '../../ui/pictures'
import welcome from '../../ui/pictures/new-user-welcome.svg'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import styles from './NewUserProfilePage.module.css'
import type { ProfileFormViewModel } from './ProfileFormViewModel'

export function NewUserProfilePage({ viewModel }: { viewModel: ProfileFormViewModel }) {
  const gender = useObservable(viewModel.gender)
  const birthday = useObservable(viewModel.birthday)
  const profile = { avatar: useObservable(viewModel.avatar), gender: gender.position }
  return (
    <main className={styles.page} aria-label="填写资料">
      <div className={styles.scroll}>
        <header>
          <div>
            <h1 className="medium21_333333">欢迎来到 啾朵口袋</h1>
            <p className="regular14_666666">快来填写资料，开启甜蜜之旅吧！</p>
          </div>
          <img src={welcome} alt="" width={120} height={104} />
        </header>
        <div className={styles.avatar}>
          <TapGuard aria-label="选择头像" onTap={() => viewModel.chooseProfileAvatar()}>
            <ProfileAvatar profile={profile} size={86} borderWidth={3} borderColor="white" />
            <img src={cameraBadge} alt="" width={26} height={26} />
          </TapGuard>
        </div>
        <label className={styles.row}>
          <img src={nicknameIcon} alt="" width={22} height={22} />
          <span>昵称</span>
          <input
            aria-label="昵称"
            placeholder="请输入昵称"
            value={useObservable(viewModel.nickname)}
            onChange={({ target, nativeEvent }) =>
              viewModel.typeNickname(target.value, (nativeEvent as InputEvent).isComposing)
            }
            onCompositionEnd={(event) => viewModel.typeNickname(event.currentTarget.value)}
          />
          <img src={next} alt="" width={16} height={16} />
        </label>
        <ChoiceRow icon={genderIcon} label="性别" onTap={() => viewModel.chooseProfileGender()}>
          {gender === GenderType.uknown ? <em>未知</em> : gender.label}
        </ChoiceRow>
        <ChoiceRow icon={birthdayIcon} label="生日" onTap={() => viewModel.chooseProfileBirthday()}>
          {birthday || <em>请选择</em>}
        </ChoiceRow>
      </div>
      <BottomButtonBar onTap={() => viewModel.submitNewUserProfile()}>开启记账之旅</BottomButtonBar>
    </main>
  )
}

function ChoiceRow(props: { icon: string; label: string; onTap(): unknown; children: ReactNode }) {
  return (
    <button type="button" className={styles.row} onClick={props.onTap}>
      <img src={props.icon} alt="" width={22} height={22} />
      <span>{props.label}</span>
      <strong>{props.children}</strong>
      <img src={next} alt="" width={16} height={16} />
    </button>
  )
}
