import { Fragment, type ReactNode } from 'react'
import { enumeration } from '../../../shared/enumeration'
import { classes } from '../classes'
import { ThinDivider } from '../marks'
import { showOverlay } from '../overlay'
import { TapGuard } from '../TapGuard'
import styles from './ActionSheet.module.css'

/** What an action does to its thing: changes it, or does away with it. */
export const ButtonTokens = enumeration('ButtonTokens', {
  positive: { color: '333333' },
  negative: { color: 'E26955' },
})

export interface ActionSheetItem {
  /** Usually a text of 17 points in the colour of its `ButtonTokens`. */
  label: ReactNode
  onTap(): unknown
}

/** A few actions for one thing. The sheet is gone before the action runs, which may open a dialog itself. */
export function showActionSheet(items: readonly ActionSheetItem[], tag?: string, isSmall = false): void {
  const sheet = (close: () => void) => <ActionSheet items={items} isSmall={isSmall} close={close} />
  void showOverlay(sheet, { align: 'bottom', ...(tag && { tag }) })
}

interface Props {
  items: readonly ActionSheetItem[]
  /** With texts of 14 points. */
  isSmall: boolean
  close(): void
}

function ActionSheet({ items, isSmall, close }: Props) {
  const run = (item: ActionSheetItem) => {
    close()
    return item.onTap()
  }
  return (
    <section className={classes(styles.sheet, isSmall && styles.small)} aria-label="更多操作">
      <div className={styles.card}>
        {items.map((item, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the items stay as they are while the sheet is open
          <Fragment key={index}>
            {index > 0 && <ThinDivider color="#ededf0" inset={8} />}
            <TapGuard className={styles.action} onTap={() => run(item)}>
              {item.label}
            </TapGuard>
          </Fragment>
        ))}
      </div>
      <div className={styles.card}>
        <TapGuard className={styles.action} onTap={close}>
          <span className={isSmall ? 'medium14_999999' : 'medium17_999999'}>取消</span>
        </TapGuard>
      </div>
    </section>
  )
}
