import { renderSVG } from 'uqr'
import type { BaseViewModel } from '../../core/BaseViewModel'
import { manifestValue } from '../../core/manifest'
import { deviceId } from '../../host/device'
import { PrimaryButton } from '../../ui/buttons'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import { uploadUserLog } from '../account/uploadUserLog'
import styles from './ContactPage.module.css'

/** Help for somebody who can't sign in. */
export function ContactPage(_: { viewModel: BaseViewModel }) {
  const code = renderSVG(manifestValue('contact/service'), { border: 0 })
  const footer = (
    <footer className={styles.footer}>
      <PrimaryButton onTap={uploadUserLog}>上传日志</PrimaryButton>
      <p className="regular13_999999">DID:{deviceId()}</p>
    </footer>
  )
  return (
    <TitledPageScaffold title="联系客服" footer={footer}>
      <div className={styles.body}>
        <p className="medium17_333333">
          如果登录过程中遇到任何问题，可添加客服
          <br />
          我们将一对一为您解决问题
        </p>
        <img
          src={`data:image/svg+xml,${encodeURIComponent(code)}`}
          alt="客服二维码"
          width={180}
          height={180}
        />
        <p className="regular15_999999">
          截图保存
          <br />
          前往微信扫一扫添加客服
        </p>
      </div>
    </TitledPageScaffold>
  )
}
