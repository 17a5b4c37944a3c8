import type { ReactNode } from 'react'
import { trackEvent } from '../../../core/analytics'
import { CloseButton } from '../../../ui/CloseButton'
import { classes } from '../../../ui/classes'
import bell from '../../../ui/icons/bell.svg'
import edit from '../../../ui/icons/edit.svg'
import { type OverlayOptions, showOverlay } from '../../../ui/overlay'
import { TapGuard } from '../../../ui/TapGuard'
import styles from './PeriodSheet.module.css'

/** What can be done for the partner: a push, or the deposit itself. */
export type PartnerAction = 'remind' | 'help'

/** About one side of a period. */
export interface PeriodSheetProps {
  isSelf: boolean
  partnerSaved: boolean
}

export const periodSheetTag = 'plan_period_sheet'
const options: OverlayOptions = { tag: periodSheetTag, align: 'bottom', keepSingle: true }

export const showPeriodSheet = <Answer,>(sheet: (close: (answer?: Answer) => void) => ReactNode) =>
  showOverlay<Answer>(sheet, options)

interface Props extends PeriodSheetProps {
  title: string
  /** Under the bar with the close button, not in it. */
  isTitleBelow?: boolean
  className?: string | undefined
  close(answer?: PartnerAction): void
  children: ReactNode
}

export function PeriodSheet({
  isSelf,
  partnerSaved,
  title,
  isTitleBelow,
  className,
  close,
  children,
}: Props) {
  return (
    <section aria-label={title}>
      {isSelf && (
        <PartnerActionsBar
          hideRemind={partnerSaved}
          onRemind={() => close('remind')}
          onHelp={() => close('help')}
        />
      )}
      <div className={classes(styles.sheet, className)}>
        <header className={classes(isTitleBelow && styles.high)}>
          {!isSelf && <span className={styles.tag}>帮Ta记录</span>}
          <h2 className="medium15_333333">{title}</h2>
          <CloseButton className={styles.close} size={24} isPale onTap={() => close()} />
        </header>
        {children}
      </div>
    </section>
  )
}

interface PartnerActionsBarProps {
  /** The partner has saved already. */
  hideRemind: boolean
  onRemind(): void
  onHelp(): void
}

function PartnerActionsBar({ hideRemind, onRemind, onHelp }: PartnerActionsBarProps) {
  const remind = () => {
    trackEvent('saving_remind')
    onRemind()
  }
  return (
    <div className={styles.actions}>
      {!hideRemind && (
        <TapGuard className="regular13_666666" onTap={remind}>
          <img src={bell} alt="" width={20} height={20} />
          提醒Ta
        </TapGuard>
      )}
      <TapGuard className="regular13_666666" onTap={onHelp}>
        <img src={edit} alt="" width={20} height={20} />
        帮Ta记录
      </TapGuard>
    </div>
  )
}
