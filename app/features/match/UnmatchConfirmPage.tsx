import { useState } from 'react'
import { PrimaryButton } from '../../ui/buttons'
import { classes } from '../../ui/classes'
import { leaveOnEnter } from '../../ui/leaveOnEnter'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import { showToast } from '../../ui/toast'
import { Notices } from '../account/Notices'
import styles from './UnmatchConfirmPage.module.css'

interface Props {
  title: string
  intro: string
  notices: readonly string[]
  /** Who confirms types this, to the letter. */
  statement: string
  confirmText: string
  onConfirm(): void
  /** Instead of leaving the page. */
  onBack?: () => void
}

/** A step that can't be taken back: it is explained, and confirmed by a typed statement. */
export function UnmatchConfirmPage({
  title,
  intro,
  notices,
  statement,
  confirmText,
  onConfirm,
  onBack,
}: Props) {
  const [typed, setTyped] = useState('')
  const isRight = typed === statement
  const footer = (
    <section className={styles.panel}>
      <p className="regular14_333333">为保障您的权益，请在输入框中输入以下声明：</p>
      <p className={styles.statement}>{statement}</p>
      <textarea
        aria-label="声明"
        placeholder="请输入文字"
        enterKeyHint="done"
        value={typed}
        onChange={(event) => setTyped(event.target.value)}
        onKeyDown={leaveOnEnter}
      />
      <PrimaryButton
        className={classes(styles.confirm, !isRight && styles.waiting)}
        onTap={() => (isRight ? onConfirm() : showToast('声明输入有误，请重新输入'))}
      >
        {confirmText}
      </PrimaryButton>
    </section>
  )
  return (
    <TitledPageScaffold title={title} footer={footer} {...(onBack && { onBack })}>
      <Notices intro={intro} notices={notices} />
    </TitledPageScaffold>
  )
}
