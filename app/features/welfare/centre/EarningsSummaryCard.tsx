import { cashText } from '../../../core/amounts'
import { PrimaryButton } from '../../../ui/buttons'
import { CountingNumber } from '../../../ui/motion/CountingNumber'
import { ProfileAvatar } from '../../../ui/pictures'
import { userService } from '../../account/UserService'
import styles from './EarningsSummaryCard.module.css'
import type { NewWelfareCenterVM } from './NewWelfareCenterVM'

export function EarningsSummaryCard({ viewModel }: { viewModel: NewWelfareCenterVM }) {
  const { cash, total_cash } = viewModel.home.value
  const isStill = viewModel.isStill.value
  return (
    <section className={styles.card} aria-label="我的收益">
      <header className="medium14_333333">
        <ProfileAvatar profile={userService().getUserInfo()} size={24} borderWidth={2} borderColor="white" />
        我的收益
      </header>
      <div className={styles.sums}>
        <Sum name="累计已赚" cents={total_cash} isStill={isStill} />
        <Sum name="可提现" cents={cash} isStill={isStill} />
        <PrimaryButton className={styles.withdraw} onTap={() => viewModel.openMyEarnings()}>
          提现
        </PrimaryButton>
      </div>
    </section>
  )
}

function Sum({ name, cents, isStill }: { name: string; cents: number; isStill: boolean }) {
  return (
    <p className={styles.sum}>
      <span className="regular13_666666">{name}</span>
      <span className="dinproM21_333333">
        {isStill ? (
          cashText(cents)
        ) : (
          <CountingNumber value={cents} duration={800}>
            {cashText}
          </CountingNumber>
        )}
      </span>
    </p>
  )
}
