import { appRouter } from '../../../core/router'
import { PrimaryButton, SecondaryButton } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import close from '../../../ui/icons/close-circle-white.svg'
import remove from '../../../ui/icons/delete.svg'
import { showOverlay } from '../../../ui/overlay'
import { TapGuard } from '../../../ui/TapGuard'
import type { SavingsPlanForm } from '../../plan/SavingsPlanForm'
import { openNewVault } from '../../vault/openVault'
import { openWishPlan } from '../openWishPlan'
import { trackWishBubble } from '../trackWishBubble'
import styles from './showWishCard.module.css'
import { WishNote } from './WishNote'

interface Answer {
  delete: true
}

/** A wish without a plan, and what can become of it. */
export function showWishCard(wish: SavingsPlanForm): Promise<Answer | undefined> {
  const card = (close: (answer?: Answer) => void) => <WishCard wish={wish} close={close} />
  return showOverlay<Answer>(card, {
    tag: 'WishStartDialog',
    // The words and buttons of the page below would show among those of the card.
    maskColor: 'rgb(0 0 0 / 70%)',
    maskDismiss: false,
    backReachesPage: true,
  })
}

function WishCard({ wish, close: end }: { wish: SavingsPlanForm; close(answer?: Answer): void }) {
  const open = (next: () => unknown) => () => {
    end()
    next()
  }
  const complete = () => {
    void appRouter().push('/home/wish_create/wish_complete', wish)
    trackWishBubble('完成心愿点击', wish)
  }
  return (
    <div className={classes(styles.column, wish.completed && styles.completed)}>
      <div className={styles.card}>
        <WishNote wish={wish} />
        <TapGuard
          className={wish.completed ? styles.deleteCompleted : styles.delete}
          aria-label="删除心愿"
          onTap={async () => (await confirmWishDelete()) && end({ delete: true })}
        >
          <img src={remove} alt="" width={20} height={20} />
        </TapGuard>
      </div>
      {!wish.completed && (
        <div className={styles.buttons}>
          <SecondaryButton onTap={open(() => openNewVault('心愿气泡'))}>创建小金库</SecondaryButton>
          <SecondaryButton onTap={open(complete)}>完成心愿</SecondaryButton>
          <PrimaryButton onTap={open(() => openWishPlan(wish))}>一起存钱实现</PrimaryButton>
        </div>
      )}
      <TapGuard aria-label="关闭" onTap={() => end()}>
        <img src={close} alt="" width={32} height={32} />
      </TapGuard>
    </div>
  )
}

const confirmWishDelete = () =>
  showCustomMessageDialog({
    title: '确认删除该心愿?',
    content: '删除后会清空该心愿的所有内容',
    buttons: 'both',
  })
