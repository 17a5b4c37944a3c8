import { PrimaryButton, ShadowCard } from '../../ui/buttons'
import { classes } from '../../ui/classes'
import { useObservable } from '../../ui/useObservable'
import { LoginStepPage } from './LoginStepPage'
import styles from './PhoneInputPage.module.css'
import type { PhoneInputViewModel } from './PhoneInputViewModel'

export function PhoneInputPage({ viewModel }: { viewModel: PhoneInputViewModel }) {
  const phone = useObservable(viewModel.phone)
  const isBinding = viewModel.purpose === 'bind'
  const bindTitle = viewModel.currentPhone ? '更换手机号' : '绑定手机号'
  const title = isBinding ? bindTitle : '手机号登录'
  return (
    <LoginStepPage title={title} label={title}>
      {isBinding && <p className="medium15_999999">防止数据丢失</p>}
      <ShadowCard className={styles.field}>
        <span>+86</span>
        <input
          aria-label="手机号"
          placeholder="请输入手机号"
          type="tel"
          autoComplete="tel-national"
          value={phone}
          onChange={({ target }) => {
            viewModel.typePhone(target.value)
            // The number is complete: the keyboard makes room for the button.
            if (viewModel.isValid) target.blur()
          }}
          onKeyDown={(event) => event.key === 'Enter' && event.currentTarget.blur()}
        />
      </ShadowCard>
      <PrimaryButton
        className={classes(styles.next, !viewModel.isValid && styles.waiting)}
        onTap={() => viewModel.submitPhoneNumber()}
      >
        下一步
      </PrimaryButton>
    </LoginStepPage>
  )
}
