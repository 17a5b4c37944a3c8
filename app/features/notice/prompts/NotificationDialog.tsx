import { useState } from 'react'
import { trackEvent } from '../../../core/analytics'
import { PrimaryButton } from '../../../ui/buttons'
import { showQueuedDialog } from '../../../ui/dialogs/SmartDialogManager'
import { showOverlay } from '../../../ui/overlay'
import { TapGuard } from '../../../ui/TapGuard'
import styles from './NotificationDialog.module.css'

interface Options {
  confirmText?: string
  cancelText?: string
  /** What has led to the question. */
  from?: string
}

/** Asks for notifications. True: yes, false: no, nothing: put away. */
export function showNotificationDialog(
  content: string,
  title: string,
  { confirmText = '前往开启', cancelText = '等下再说', from = '' }: Options = {},
): Promise<boolean | undefined> {
  trackEvent('notice_open_show', { from })
  const tag = 'NotificationDialog'
  const show = () =>
    showOverlay<boolean>(
      (close) => <NotificationDialog {...{ title, content, confirmText, cancelText, close }} />,
      { tag },
    )
  return showQueuedDialog(show, { tag, priority: 'normal' })
}

interface Props {
  title: string
  content: string
  confirmText: string
  cancelText: string
  close(isConfirmed: boolean): void
}

function NotificationDialog({ title, content, confirmText, cancelText, close }: Props) {
  const [shownAt] = useState(Date.now)
  const answer = (isConfirmed: boolean) => () => {
    const action = isConfirmed ? '去开启' : '关闭'
    trackEvent('notice_open_ck', { action, duration: Date.now() - shownAt })
    close(isConfirmed)
  }
  return (
    <section className={styles.dialog} aria-label={title}>
      <h2 className="medium14_333333">{title}</h2>
      <p className="regular13_666666">{content}</p>
      <PrimaryButton className={styles.confirm} onTap={answer(true)}>
        {confirmText}
      </PrimaryButton>
      <TapGuard className="regular13_999999" onTap={answer(false)}>
        {cancelText}
      </TapGuard>
    </section>
  )
}
