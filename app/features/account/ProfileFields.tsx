import type { ReactNode } from 'react'
import { GenderType } from '../../../shared/records/user'
import next from '../../ui/icons/next.svg'
import birthdayIcon from '../../ui/icons/user-birthday.svg'
import genderIcon from '../../ui/icons/user-gender.svg'
import nicknameIcon from '../../ui/icons/user-nickname.svg'
import { leaveOnEnter } from '../../ui/leaveOnEnter'
import { useObservable } from '../../ui/useObservable'
import { AvatarButton } from './AvatarButton'
import styles from './ProfileFields.module.css'
import type { ProfileForm } from './ProfileForm'

interface Props {
  form: ProfileForm
  avatarSize?: number
  avatarBorder?: number
}

/** What somebody new tells of themselves. */
export function ProfileFields({ form, avatarSize = 86, avatarBorder }: Props) {
  const gender = useObservable(form.gender)
  const birthday = useObservable(form.birthday)
  const profile = { avatar: useObservable(form.avatar), gender: gender.position }
  return (
    <>
      <div className={styles.avatar}>
        <AvatarButton
          label="选择头像"
          profile={profile}
          size={avatarSize}
          borderWidth={avatarBorder}
          onTap={() => form.chooseProfileAvatar()}
        />
      </div>
      <label className={styles.row}>
        <img src={nicknameIcon} alt="" width={22} height={22} />
        <span>昵称</span>
        <input
          aria-label="昵称"
          placeholder="请输入昵称"
          enterKeyHint="done"
          value={useObservable(form.nickname)}
          // Typing replaces a name that the person hasn't chosen.
          onClick={({ currentTarget }) => form.hasGivenName && currentTarget.select()}
          onChange={({ target, nativeEvent }) =>
            form.typeNickname(target.value, (nativeEvent as InputEvent).isComposing)
          }
          onCompositionEnd={(event) => form.typeNickname(event.currentTarget.value)}
          onKeyDown={leaveOnEnter}
        />
        <img src={next} alt="" width={16} height={16} />
      </label>
      <ChoiceRow icon={genderIcon} label="性别" onTap={() => form.chooseProfileGender()}>
        {gender === GenderType.uknown ? <em>未知</em> : gender.label}
      </ChoiceRow>
      <ChoiceRow icon={birthdayIcon} label="生日" onTap={() => form.chooseProfileBirthday()}>
        {birthday || <em>请选择</em>}
      </ChoiceRow>
    </>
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
