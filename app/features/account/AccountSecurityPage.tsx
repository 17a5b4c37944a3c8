import { ShadowCard } from '../../ui/buttons'
import { SettingsRow } from '../../ui/rows'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import { useObservable } from '../../ui/useObservable'
import { openPartnerMatch } from '../match/openPartnerMatch'
import styles from './AccountSecurityPage.module.css'
import type { AccountSecurityViewModel } from './AccountSecurityViewModel'
import { userService } from './UserService'

const padding = '20px 18px 20px 24px'

export function AccountSecurityPage({ viewModel }: { viewModel: AccountSecurityViewModel }) {
  useObservable(viewModel)
  const users = userService()
  const phone = users.maskedPhoneNumber()
  const bindPerson = () => openPartnerMatch('账号安全-绑定真实对象')
  return (
    <TitledPageScaffold title="账号安全">
      <ShadowCard className={styles.rows}>
        {users.isMatched() && users.isPartnerVirtual() && (
          <SettingsRow padding={padding} title="绑定真实对象" onTap={bindPerson} />
        )}
        <SettingsRow
          padding={padding}
          title="绑定手机号"
          value={phone ?? '未绑定'}
          isUnset={phone === null}
          onTap={() => viewModel.changePhone()}
        />
        {users.hasRealPartner() && (
          <SettingsRow padding={padding} title="解除匹配" onTap={() => viewModel.endPartnership()} />
        )}
        <SettingsRow padding={padding} title="注销账号" onTap={() => viewModel.cancelAccount()} />
        <SettingsRow padding={padding} title="退出登录" onTap={() => viewModel.confirmLogout()} />
      </ShadowCard>
    </TitledPageScaffold>
  )
}
