import type { ReactNode } from 'react'
import { PillButton } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import close from '../../../ui/icons/close-circle-white.svg'
import mascot from '../../../ui/pictures/mascot.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { userService } from '../../account/UserService'
import { useDueHomeGuide } from '../guides/HomeGuideTarget'
import { assistantEntranceGuide } from '../guides/homeGuides'
import type { HomeMainVM } from '../HomeMainVM'
import { HomeCommentRemindWidget } from './HomeCommentRemindWidget'
import styles from './HomeMatchScope.module.css'
import type { HomeMatchScopeVM } from './HomeMatchScopeVM'

/** The home page, with at most one card over its bottom. */
export function HomeMatchScope({ viewModel, children }: { viewModel: HomeMainVM; children: ReactNode }) {
  // It also tells of another currency.
  useObservable(viewModel)
  const { matchScope } = viewModel
  const showMatchCard = useObservable(matchScope.showMatchCard)
  return (
    <div className={styles.host}>
      {children}
      {!useIsEntrancePointedOut() &&
        (showMatchCard ? (
          !isBelowBills(viewModel) && <HomeMatchPartnerCard viewModel={matchScope} />
        ) : (
          <HomeCommentRemindWidget viewModel={matchScope.remindCard} />
        ))}
    </div>
  )
}

/** On a short phone a card would lie over what the guide points at. */
function useIsEntrancePointedOut(): boolean {
  const isDue = useDueHomeGuide() === assistantEntranceGuide()
  const target = useObservable(assistantEntranceGuide().target)
  return isDue && target !== null
}

/** Over the first bills of somebody new nobody would see them. */
const isBelowBills = (viewModel: HomeMainVM) =>
  !viewModel.isMonthEmpty && userService().getUserInfo()?.new_home_page === true

/** Where the month has bills, the invitation to find a partner follows them. */
export function MatchCardBelowBills({ viewModel }: { viewModel: HomeMainVM }) {
  const isShown = useObservable(viewModel.matchScope.showMatchCard) && isBelowBills(viewModel)
  return isShown && <HomeMatchPartnerCard viewModel={viewModel.matchScope} className={styles.belowBills} />
}

function HomeMatchPartnerCard({
  viewModel,
  className,
}: {
  viewModel: HomeMatchScopeVM
  className?: string | undefined
}) {
  return (
    <aside className={classes(styles.match, className)} aria-label="匹配搭子">
      <img className={styles.mascot} src={mascot} alt="" width={112} />
      <div className={styles.words}>
        <p className="medium16_333333">和搭子一起记账</p>
        <p className="regular11_666666">互相监督，分享生活两不误！</p>
      </div>
      <PillButton className={styles.button} onTap={() => viewModel.openMatch()}>
        匹配搭子
      </PillButton>
      <TapGuard className={styles.close} aria-label="关闭" onTap={() => viewModel.closeMatchPartnerCard()}>
        <img src={close} alt="" width={22} height={22} />
      </TapGuard>
    </aside>
  )
}
