import { BottomButtonBar, RoundBackButton, ShadowCard } from '../../ui/buttons'
import { Field } from '../../ui/fields'
import next from '../../ui/icons/next.svg'
import { ThinDivider } from '../../ui/marks'
import { RoundedImage } from '../../ui/pictures'
import vault from '../../ui/pictures/vault.svg'
import { useObservable } from '../../ui/useObservable'
import type { OpenVaultViewModel } from './OpenVaultViewModel'
import styles from './VaultPage.module.css'

const faqItems = [
  [
    '1.在啾朵口袋上攒钱安全吗?',
    '该功能由支付宝小荷包提供产品支持，支付宝保障资金安全，攒下的钱会存进你的支付宝帐户中，请放心使用。',
  ],
  [
    '2.攒钱如何取出?',
    '在啾朵口袋进入对应的小金库详情页面，点击[账户明细]将跳转到支付宝对应的小荷包帐户中，可在小荷包内对攒入资金进行转出。',
  ],
  [
    '3.攒钱是否可用来消费?',
    '在使用支付宝打开付款码时，可选择与您小金库相同名称的支付宝小荷包进行付款即可，支付后，帐户余额会相应减少。',
  ],
  [
    '4.攒钱支持外币吗?',
    '目前创建啾朵口袋的小金库时，仅支持创建人民币币种的小金库，不会涉及到外币的攒入和汇率计算。',
  ],
]

const arrow = <img src={next} alt="" width={16} height={16} />

/** Where a vault is opened, or gets another name and cover. What lies in it shows on `VaultDetailPage`. */
export function VaultPage({ viewModel }: { viewModel: OpenVaultViewModel }) {
  useObservable(viewModel)
  return (
    <main className={styles.page} aria-label="开通小金库">
      <div className={styles.content}>
        <header className={styles.header}>
          <div className={styles.bar}>
            <RoundBackButton />
            <h1 className="medium17_333333">开通小金库</h1>
          </div>
          <img src={vault} alt="" width={180} height={120} />
        </header>
        <ShadowCard className={styles.card}>
          <p className="regular13_666666">
            真实攒钱，存款将存放在您创建的支付宝小荷包账户中，由支付宝提供资金安全保障，可随时存入或取出。
          </p>
          <Field
            label="金库名称"
            value={viewModel.vaultName.value}
            hint={viewModel.vaultDisplayName}
            onTap={() => viewModel.editVaultName()}
          />
          <ThinDivider />
          <Field
            label="金库权限"
            value={viewModel.permissionLabel.value}
            trailing={arrow}
            onTap={() => viewModel.pickVaultPermission()}
          />
          <p className="regular13_999999">仅自己可转入转出消费，对方仅可看到金库信息。</p>
          <ThinDivider />
          <Field
            label="金库封面"
            value={<RoundedImage source={viewModel.coverUrl.value} width={90} height={60} radius={4} />}
            trailing={arrow}
            onTap={() => viewModel.pickVaultCover()}
          />
        </ShadowCard>
        <ShadowCard className={styles.card}>
          <h2 className="medium14_333333">安全保障</h2>
          <p className="regular13_666666">
            本攒钱计划依托支付宝小荷包技术支持，采用高标准安全保障，确保您的资金安全无忧，让攒钱变得更加简单，安心。（微信平台暂未提供相关服务）
          </p>
        </ShadowCard>
        <ShadowCard className={styles.card}>
          <h2 className="medium14_333333">常见问题</h2>
          <dl className={styles.questions}>
            {faqItems.map(([question, answer]) => (
              <div key={question}>
                <dt className="medium13_333333">{question}</dt>
                <dd className="regular13_666666">{answer}</dd>
              </div>
            ))}
          </dl>
        </ShadowCard>
      </div>
      <BottomButtonBar onTap={() => viewModel.onOpenVaultButton()}>{viewModel.buttonLabel}</BottomButtonBar>
    </main>
  )
}
