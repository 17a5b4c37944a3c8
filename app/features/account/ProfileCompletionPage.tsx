import { BottomButtonBar } from '../../ui/buttons'
import welcome from '../../ui/pictures/new-user-welcome.svg'
import { bottomSafeSpacingFrom } from '../../ui/screen'
import styles from './ProfileCompletionPage.module.css'
import { ProfileFields } from './ProfileFields'
import type { ProfileFormViewModel } from './ProfileFormViewModel'

export function ProfileCompletionPage({ viewModel }: { viewModel: ProfileFormViewModel }) {
  return (
    <main className={styles.page} aria-label="完善信息">
      <div className={styles.stage}>
        <p className={`medium14_333333 ${styles.bubble}`}>{'最后的最后，完善一下你的\n身份信息吧～'}</p>
        <img src={welcome} alt="" width={104} height={90} />
        <div className={styles.card}>
          <ProfileFields form={viewModel} avatarBorder={2} />
        </div>
      </div>
      <BottomButtonBar gap={bottomSafeSpacingFrom(50)} onTap={() => viewModel.submitNewUserProfile()}>
        生成计划
      </BottomButtonBar>
    </main>
  )
}
