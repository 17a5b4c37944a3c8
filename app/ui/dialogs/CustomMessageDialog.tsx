import { type ReactNode, useEffect, useState } from 'react'
import { PrimaryButton, SecondaryButton } from '../buttons'
import { CloseButton } from '../CloseButton'
import { classes } from '../classes'
import closeBelow from '../icons/close-circle-white.svg'
import { showOverlay } from '../overlay'
import { TapGuard } from '../TapGuard'
import styles from './CustomMessageDialog.module.css'

/** 0 is a close icon, 1 the only button or "cancel", 2 the confirm button beside "cancel". */
type DialogButton = 0 | 1 | 2

interface MessageDialogOptions {
  title: string
  content?: ReactNode
  contentAlign?: 'center' | 'left'
  confirmText?: string
  cancelText?: string
  buttons?: 'confirm' | 'both' | 'none'
  showTopClose?: boolean
  showBottomClose?: boolean
  /** The confirm button waits for so many seconds. */
  countdownSeconds?: number
  /** Told first. Answering true keeps the dialog open. */
  onButton?(confirmed: boolean): boolean | undefined | Promise<boolean | undefined>
  keepOpenCheck?(button: DialogButton): boolean
}

const tag = 'CustomMessageDialog'

/**
 * The one question and notice dialog. True: confirmed, false: cancelled, nothing: put away. The back key answers no
 * question, but it closes what has no buttons.
 */
export function showCustomMessageDialog(
  options: MessageDialogOptions,
  { maskDismiss = true, backDismiss = options.buttons === 'none', keepSingle = false } = {},
): Promise<boolean | undefined> {
  const dialog = (close: (result: boolean) => void) => <CustomMessageDialog {...options} close={close} />
  return showOverlay<boolean>(dialog, { tag, maskDismiss, backDismiss, keepSingle, debounce: true })
}

function CustomMessageDialog({ close, ...options }: MessageDialogOptions & { close(result: boolean): void }) {
  const { title, content, contentAlign = 'center', confirmText = '确认', cancelText = '取消' } = options
  const {
    buttons = 'confirm',
    showTopClose,
    showBottomClose,
    countdownSeconds = 0,
    onButton,
    keepOpenCheck,
  } = options
  const [remaining, setRemaining] = useState(countdownSeconds)

  useEffect(() => {
    if (remaining === 0) return
    const timer = setTimeout(() => setRemaining(remaining - 1), 1000)
    return () => clearTimeout(timer)
  }, [remaining])

  async function answer(confirmed: boolean, button: DialogButton) {
    if (await onButton?.(confirmed)) return
    if (keepOpenCheck?.(button)) return
    close(confirmed)
  }

  const confirm = remaining > 0 ? undefined : () => answer(true, buttons === 'both' ? 2 : 1)
  return (
    <div className={styles.column}>
      <div className={styles.card}>
        {title && <h2 className="medium14_333333">{title}</h2>}
        {content ? (
          <div className={classes(styles.content, contentAlign === 'left' && styles.left)}>{content}</div>
        ) : (
          <div className={styles.gap} />
        )}
        {buttons === 'none' ? (
          <div className={styles.noButtons} />
        ) : (
          <div className={styles.buttons}>
            <PrimaryButton
              onTap={confirm}
              className={classes(
                styles.button,
                buttons === 'confirm' && styles.single,
                remaining > 0 && buttons === 'confirm' && styles.waiting,
              )}
            >
              {remaining === 0
                ? confirmText
                : buttons === 'both'
                  ? remaining
                  : ` ${confirmText}(${remaining})`}
            </PrimaryButton>
            {buttons === 'both' && (
              <SecondaryButton onTap={() => answer(false, 1)}>{cancelText}</SecondaryButton>
            )}
          </div>
        )}
        {showTopClose && <CloseButton className={styles.topClose} onTap={() => answer(false, 0)} />}
      </div>
      {showBottomClose && (
        <TapGuard onTap={() => answer(false, 0)} aria-label="关闭">
          <img src={closeBelow} alt="" width={32} height={32} />
        </TapGuard>
      )}
    </div>
  )
}
