import { LoginStepPage } from './LoginStepPage'
import { loginConfig } from './loginConfig'
import type { PhoneInputViewModel } from './PhoneInputViewModel'

export function PhoneInputPage({ viewModel }: { viewModel: PhoneInputViewModel }) {
  const { PhoneBody } = loginConfig()
  const isBind = viewModel.purpose === 'bind'
  const bindTitle = viewModel.currentPhone ? '更换手机号' : '绑定手机号'
  const title = isBind ? bindTitle : '手机号登录'
  return (
    <LoginStepPage title={title} label={title}>
      <PhoneBody
        isBind={isBind}
        phone={viewModel.currentPhone}
        onNext={(phone) => viewModel.submitPhoneNumber(phone)}
      />
    </LoginStepPage>
  )
}
