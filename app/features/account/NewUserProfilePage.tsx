import { BottomButtonBar } from '../../ui/buttons'
import welcome from '../../ui/pictures/new-user-welcome.svg'
import styles from './NewUserProfilePage.module.css'
import { ProfileFields } from './ProfileFields'
import type { ProfileFormViewModel } from './ProfileFormViewModel'

export function NewUserProfilePage({ viewModel }: { viewModel: ProfileFormViewModel }) {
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
        <ProfileFields form={viewModel} />
      </div>
      <BottomButtonBar onTap={() => viewModel.submitNewUserProfile()}>开启记账之旅</BottomButtonBar>
    </main>
  )
}
