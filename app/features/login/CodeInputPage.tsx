import { useObservable } from '../../ui/useObservable'
import type { CodeInputViewModel } from './CodeInputViewModel'
import { LoginStepPage } from './LoginStepPage'
import { loginConfig } from './loginConfig'
import { shownCode } from './smsCodes'

export function CodeInputPage({ viewModel }: { viewModel: CodeInputViewModel }) {
  const { CodeBody } = loginConfig()
  const { purpose, digits } = viewModel
  return (
    <LoginStepPage title="请输入验证码" label="请输入验证码">
      <CodeBody
        isBind={purpose === 'bind'}
        phone={digits}
        secondsLeft={useObservable(viewModel.secondsLeft)}
        hint={shownCode(purpose, digits)}
        onCompleted={(code) => viewModel.submitSmsCode(code)}
        onResend={() => viewModel.resendSmsCode()}
      />
    </LoginStepPage>
  )
}
