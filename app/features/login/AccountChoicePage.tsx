import { formatDate, parseLocalDateTime } from '../../../shared/dates'
import comment from '../../ui/icons/comment.svg'
import { ProfileAvatar } from '../../ui/pictures'
import { TapGuard } from '../../ui/TapGuard'
import type { MXAuthInfo } from '../account/MXAuthInfo'
import styles from './AccountChoicePage.module.css'
import type { AccountChoiceViewModel } from './AccountChoiceViewModel'
import { LoginStepPage } from './LoginStepPage'
import { loginConfig } from './loginConfig'

export function AccountChoicePage({ viewModel }: { viewModel: AccountChoiceViewModel }) {
  const title = (
    <>
      查询到<em className={styles.phone}>{viewModel.digits}</em>
      <br />
      绑定有多个账号
    </>
  )
  const contact = (
    <TapGuard className={styles.contact} onTap={loginConfig().openContact}>
      <img src={comment} alt="" width={20} height={20} />
      联系客服
    </TapGuard>
  )
  return (
    <LoginStepPage title={title} label="选择账号" onBack={() => viewModel.goBack()} action={contact}>
      <p className={styles.hint}>请选择账号登录</p>
      {viewModel.accounts.map((account) => (
        <TapGuard key={account.ID} className={styles.account} onTap={() => viewModel.choose(account)}>
          {account.Avatar ? (
            <ProfileAvatar profile={{ avatar: account.Avatar, gender: 0 }} size={40} />
          ) : (
            <span style={{ width: 40, height: 40 }} />
          )}
          <span className={styles.text}>
            <span className="medium15_333333">{account.Nickname}</span>
            <span className="regular13_999999">{createdAt(account)}</span>
          </span>
        </TapGuard>
      ))}
    </LoginStepPage>
  )
}

function createdAt({ CreatedAt }: MXAuthInfo): string {
  const time = typeof CreatedAt === 'string' ? parseLocalDateTime(CreatedAt) : null
  return time ? formatDate(time, 'yyyy年MM月dd日 HH:mm:ss') : ''
}
