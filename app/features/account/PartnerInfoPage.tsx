import { GenderType } from '../../../shared/records/user'
import { ProfileAvatar } from '../../ui/pictures'
import { SettingsRow } from '../../ui/rows'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import { useObservable } from '../../ui/useObservable'
import { InfoCard, InfoFooter } from './InfoCard'
import type { PartnerInfoViewModel } from './PartnerInfoViewModel'
import { userService } from './UserService'

/** The partner's profile, to be read; empty rows when there is none any more. */
export function PartnerInfoPage({ viewModel }: { viewModel: PartnerInfoViewModel }) {
  useObservable(viewModel)
  const partner = userService().getFriendInfo()
  const gender = GenderType.members[partner?.gender ?? 0] ?? GenderType.uknown
  return (
    <TitledPageScaffold title="个人信息" bodyTop={83}>
      <InfoCard
        avatar={<ProfileAvatar profile={partner} size={86} borderWidth={3} borderColor="white" />}
        id={partner?.id}
      >
        <SettingsRow title="昵称" value={partner?.nickname} />
        <SettingsRow title="性别" value={partner && gender.label} />
        <SettingsRow title="生日" value={partner && (partner.birthday || '未知')} />
      </InfoCard>
      <InfoFooter profile={partner} />
    </TitledPageScaffold>
  )
}
