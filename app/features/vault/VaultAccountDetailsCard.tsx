import { cashText } from '../../core/amounts'
import { classes } from '../../ui/classes'
import next from '../../ui/icons/next.svg'
import { TapGuard } from '../../ui/TapGuard'
import styles from './VaultAccountDetailsCard.module.css'
import type { VaultDetailViewModel } from './VaultDetailViewModel'

/** The latest movements, which can be folded away. */
export function VaultAccountDetailsCard({ viewModel }: { viewModel: VaultDetailViewModel }) {
  const { accountDetailsExpanded, records } = viewModel
  const isOpen = accountDetailsExpanded.value
  const list = records.valueOrNull?.list ?? []
  const toggle = () => {
    accountDetailsExpanded.value = !isOpen
  }
  return (
    <div className={isOpen ? styles.open : undefined}>
      <TapGuard className={classes(styles.head, 'regular13_666666')} aria-expanded={isOpen} onTap={toggle}>
        账户明细
        <img src={next} alt="" width={14} height={14} />
      </TapGuard>
      <div className={styles.body} inert={!isOpen}>
        <div className={styles.box}>
          {list.length > 0 && (
            <ul>
              {list.map(({ title, date, amount }, index) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: two movements may be alike
                <li key={index}>
                  <span className="medium13_333333">{title}</span>
                  <time className="regular13_999999">{date}</time>
                  <strong className="medium14_333333">{cashText(amount)}</strong>
                </li>
              ))}
            </ul>
          )}
          <TapGuard className={styles.all} onTap={() => viewModel.openVaultAccountDetails()}>
            <span className="regular13_999999">最多展示最近5条攒钱明细</span>
            <span className={styles.more}>{'全部明细 > '}</span>
          </TapGuard>
        </div>
      </div>
    </div>
  )
}
