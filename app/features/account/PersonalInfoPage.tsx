import { GenderType } from '../../../shared/records/user'
import { leaveOnEnter } from '../../ui/leaveOnEnter'
import { SettingsRow } from '../../ui/rows'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import { useObservable } from '../../ui/useObservable'
import { AvatarButton } from './AvatarButton'
import { InfoCard, InfoFooter } from './InfoCard'
import type { PersonalInfoViewModel } from './PersonalInfoViewModel'
import { userService } from './UserService'

export function PersonalInfoPage({ viewModel }: { viewModel: PersonalInfoViewModel }) {
  const gender = useObservable(viewModel.gender)
  const birthday = useObservable(viewModel.birthday)
  const user = userService().getUserInfo()
  const phone = useObservable(viewModel.phone)
  const profile = { avatar: useObservable(viewModel.avatar), gender: gender.position }
  const avatar = (
    <AvatarButton label="更换头像" profile={profile} size={84} onTap={() => viewModel.changeAvatar()} />
  )
  const nickname = (
    <input
      aria-label="昵称"
      placeholder="请输入昵称"
      enterKeyHint="done"
      value={useObservable(viewModel.nickname)}
      onChange={(event) => viewModel.typeNickname(event.target.value)}
      onKeyDown={leaveOnEnter}
      onBlur={() => viewModel.confirmNickname()}
    />
  )
  return (
    <TitledPageScaffold title="个人信息" bodyTop={83}>
      <InfoCard avatar={avatar} id={user?.id}>
        <SettingsRow title="昵称" value={nickname} />
        <SettingsRow
          title="性别"
          value={gender.label}
          isUnset={gender === GenderType.uknown}
          onTap={() => viewModel.changeGender()}
        />
        <SettingsRow
          title="生日"
          value={birthday || '请选择'}
          isUnset={!birthday}
          onTap={() => viewModel.changeBirthday()}
        />
        <SettingsRow
          title="绑定手机号"
          value={phone ?? '未绑定'}
          isUnset={phone === null}
          onTap={() => viewModel.changePhone()}
        />
      </InfoCard>
      <InfoFooter profile={user} />
    </TitledPageScaffold>
  )
}
