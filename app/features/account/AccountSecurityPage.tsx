import { ShadowCard } from '../../ui/buttons'
import { SettingsRow } from '../../ui/rows'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import { useObservable } from '../../ui/useObservable'
import { openPartnerMatch } from '../match/openPartnerMatch'
import type { AccountSecurityViewModel } from './AccountSecurityViewModel'
import { maskedPhoneNumber } from './phoneNumber'
import { userService } from './UserService'

export function AccountSecurityPage({ viewModel }: { viewModel: AccountSecurityViewModel }) {
  useObservable(viewModel)
  const users = userService()
  const phone = maskedPhoneNumber(users.getUserInfo()?.phone)
  const bindPerson = () => openPartnerMatch('账号安全-绑定真实对象')
  return (
    <TitledPageScaffold title="账号安全">
      <ShadowCard>
        {users.isMatched() && users.isPartnerVirtual() && (
          <SettingsRow title="绑定真实对象" onTap={bindPerson} />
        )}
        <SettingsRow
          title="绑定手机号"
          value={phone ?? '未绑定'}
          isUnset={phone === null}
          onTap={() => viewModel.changePhone()}
        />
        {users.hasRealPartner() && <SettingsRow title="解除匹配" onTap={() => viewModel.endPartnership()} />}
        <SettingsRow title="注销账号" onTap={() => viewModel.cancelAccount()} />
        <SettingsRow title="退出登录" onTap={() => viewModel.confirmLogout()} />
      </ShadowCard>
    </TitledPageScaffold>
  )
}
