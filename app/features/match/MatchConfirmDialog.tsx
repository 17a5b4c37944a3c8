import type { JsonObject } from '../../../shared/json'
import { getLogger } from '../../core/log'
import { pause } from '../../core/pause'
import { PrimaryButton } from '../../ui/buttons'
import { classes } from '../../ui/classes'
import { elasticOut } from '../../ui/easing'
import close from '../../ui/icons/close-circle-white.svg'
import { drawAtStart } from '../../ui/motion/drawAtStart'
import { dismissOverlay, showOverlay } from '../../ui/overlay'
import { ProfileAvatar } from '../../ui/pictures'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import styles from './MatchConfirmDialog.module.css'
import { type Face, MatchConfirmVM, onUserMatch } from './MatchConfirmVM'

export const matchConfirmTag = 'MatchConfirmDialog'

interface Options {
  autoStart?: boolean
  /** A partnership that was made ends in the matched state when the dialog goes. */
  completeOnClose?: boolean
  /** Confirming binds the mascot. */
  isVirtual?: boolean
  /** So long; else as long as the server says. */
  virtualDays?: number
}

/** True when the two have become partners before the eyes of the person. */
export function showMatchConfirmDialog(
  partner: JsonObject,
  code: string,
  options: Options = {},
): Promise<boolean> {
  return playMatch(partner, code, options).catch((error) => {
    getLogger('AppLog').severe(`MatchConfirmDialog show error: ${error}`, error)
    return false
  })
}

async function playMatch(
  partner: JsonObject,
  code: string,
  { autoStart = false, completeOnClose = true, isVirtual = false, virtualDays }: Options,
): Promise<boolean> {
  const viewModel = new MatchConfirmVM(partner, code, autoStart, isVirtual, virtualDays)
  viewModel.initViewModel()
  const options = {
    tag: matchConfirmTag,
    maskDismiss: false,
    backDismiss: false,
    maskColor: 'rgb(0 0 0 / 80%)',
  }
  const result = await showOverlay<boolean>(<MatchConfirmDialog viewModel={viewModel} />, options)
  const isMatched = viewModel.confirmed.value
  viewModel.disposeViewModel()
  if (isMatched && completeOnClose) await onUserMatch()
  return result === true
}

function MatchConfirmDialog({ viewModel }: { viewModel: MatchConfirmVM }) {
  const isConfirmed = useObservable(viewModel.confirmed)
  const person = (face: Face, side: string | undefined) => (
    <figure className={side}>
      <ProfileAvatar profile={face} size={82} borderWidth={2} borderColor="white" />
      <figcaption>{face.nickname}</figcaption>
    </figure>
  )
  const celebrate = async () => {
    await playFireworks()
    dismissOverlay(matchConfirmTag, true)
  }
  const confirm = async () => {
    await viewModel.confirmMatch()
    // The mascot answers at once, and the dialog goes whatever it says.
    if (viewModel.isVirtual) dismissOverlay(matchConfirmTag, viewModel.confirmed.value)
  }
  return (
    <section className={classes(styles.dialog, isConfirmed && styles.confirmed)} aria-label="匹配搭子">
      <div
        ref={drawAtStart}
        className={styles.people}
        style={{ transitionTimingFunction: elasticOut }}
        onTransitionEnd={(event) => event.target === event.currentTarget && void celebrate()}
      >
        {person(viewModel.own, styles.left)}
        {person(viewModel.partner, styles.right)}
      </div>
      <PrimaryButton
        className={styles.confirm}
        onTap={isConfirmed || viewModel.autoStart ? undefined : confirm}
      >
        确认匹配
      </PrimaryButton>
      <TapGuard
        className={styles.close}
        aria-label="关闭"
        disabled={isConfirmed || viewModel.autoStart}
        onTap={() => dismissOverlay(matchConfirmTag)}
      >
        <img src={close} alt="" width={32} height={32} />
      </TapGuard>
    </section>
  )
}

/** Ends by itself, also when its code doesn't come. */
async function playFireworks(): Promise<void> {
  const colors = ['#FBDE73', '#EE7782', '#5EA1F6', '#68BF4D', '#FFFFFF']
  const burst = {
    particleCount: 70,
    spread: 100,
    startVelocity: 32,
    ticks: 90,
    colors,
    disableForReducedMotion: true,
  }
  await import('canvas-confetti').then(
    ({ default: confetti }) => {
      void confetti({ ...burst, origin: { x: 0.5, y: 0.42 } })
    },
    () => {},
  )
  await pause(1200)
}
