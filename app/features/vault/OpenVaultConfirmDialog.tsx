import { getOnlineConfig } from '../../core/onlineConfig'
import { appRouter } from '../../core/router'
import { toWebRoute } from '../../core/webRoute'
import { PrimaryButton, SecondaryButton } from '../../ui/buttons'
import { dismissOverlay, showOverlay } from '../../ui/overlay'
import vault from '../../ui/pictures/vault.svg'
import styles from './OpenVaultConfirmDialog.module.css'

const tag = 'vault_add_confirm_dialog'

/** The terms can be read from it, and it is there again afterwards. True: confirmed, false: cancelled. */
export function showOpenVaultConfirmDialog(): Promise<boolean | undefined> {
  return showOverlay<boolean>(<OpenVaultConfirmDialog />, { tag, belowNewPages: true, debounce: true })
}

function OpenVaultConfirmDialog() {
  const readAgreement = () => void appRouter().push(toWebRoute(getOnlineConfig('vault_agreement', '')))
  return (
    <div className={styles.dialog}>
      <h2 className="medium14_333333">确认开启小金库?</h2>
      <img src={vault} alt="" width={180} height={120} />
      <p className="regular13_666666">
        阅读
        <button type="button" className={styles.link} onClick={readAgreement}>
          《啾朵口袋小金库用户服务协议》
        </button>
        ,同意开启并跳转到支付宝进行信息验证，并创建对应的支付宝小荷包帐户。
      </p>
      <PrimaryButton onTap={() => dismissOverlay(tag, true)}>确认</PrimaryButton>
      <SecondaryButton onTap={() => dismissOverlay(tag, false)}>取消</SecondaryButton>
    </div>
  )
}
