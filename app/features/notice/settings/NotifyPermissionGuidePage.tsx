import { PrimaryButton, ShadowCard } from '../../../ui/buttons'
import allowNotifications from '../../../ui/pictures/notify-guide-allow.svg'
import findNotifications from '../../../ui/pictures/notify-guide-find.svg'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import styles from './NotifyPermissionGuidePage.module.css'
import type { NotifyPermissionGuideVM } from './NotifyPermissionGuideVM'

const steps = [
  { picture: findNotifications, text: '1. 在系统设置中找到啾朵口袋的“通知”' },
  { picture: allowNotifications, text: '2. 打开开关，就能及时收到消息' },
]

export function NotifyPermissionGuidePage({ viewModel }: { viewModel: NotifyPermissionGuideVM }) {
  const button = (
    <div className={styles.open}>
      <PrimaryButton onTap={() => viewModel.onNotifyGuideButtonTap()}>去开启</PrimaryButton>
    </div>
  )
  return (
    <TitledPageScaffold title="通知权限" footer={button}>
      {steps.map(({ picture, text }) => (
        <ShadowCard key={text} className={styles.step}>
          <img src={picture} alt="" width={343} height={190} />
          <p className="regular14_666666">{text}</p>
        </ShadowCard>
      ))}
    </TitledPageScaffold>
  )
}
