import { Fragment, type ReactNode } from 'react'
import { enumeration } from '../../../shared/enumeration'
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
export function showActionSheet(
  items: readonly ActionSheetItem[],
  tag?: string,
  cancelStyle = 'medium17_999999',
): void {
  const sheet = (close: () => void) => <ActionSheet items={items} cancelStyle={cancelStyle} close={close} />
  void showOverlay(sheet, { align: 'bottom', ...(tag && { tag }) })
}

interface Props {
  items: readonly ActionSheetItem[]
  /** The name of a text style. */
  cancelStyle: string
  close(): void
}

function ActionSheet({ items, cancelStyle, close }: Props) {
  const run = (item: ActionSheetItem) => {
    close()
    return item.onTap()
  }
  return (
    <section className={styles.sheet} aria-label="更多操作">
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
          <span className={cancelStyle}>取消</span>
        </TapGuard>
      </div>
    </section>
  )
}
