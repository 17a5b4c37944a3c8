import { useEffect } from 'react'
import { classes } from '../../../ui/classes'
import addEmoji from '../../../ui/icons/add-emoji.svg'
import { PressBounce } from '../../../ui/motion/PressBounce'
import { useObservable } from '../../../ui/useObservable'
import { useOwnViewModel } from '../../../ui/useOwnViewModel'
import { BillEmojiBubbleVM, type BubbleOptions } from './BillEmojiBubbleVM'
import styles from './FlowEmojiReactionBar.module.css'
import { FlowReactionChip } from './FlowReactionChip'
import { RowAnimationType } from './reactions'

/** The emoji under a bill. Nothing shows while there are none, but one that is picked elsewhere is still sent. */
export function FlowEmojiReactionBar(options: BubbleOptions) {
  const { bill } = options
  const viewModel = useOwnViewModel(() => new BillEmojiBubbleVM(options))
  const { rows, isAddInline } = useObservable(viewModel.layout)
  const { rowAnimations, newChip } = useObservable(viewModel.arrivals)
  useEffect(() => viewModel.showBill(bill), [viewModel, bill])

  if (rows.length === 0) return null
  const isNew = (row: number) => rowAnimations.get(row) === RowAnimationType.appear
  const addButton = (
    <div ref={viewModel.addButton}>
      <PressBounce className={styles.add} onTap={() => viewModel.openPicker()}>
        <img src={addEmoji} alt="添加表情" width={20} height={20} />
      </PressBounce>
    </div>
  )
  return (
    <div ref={viewModel.bar} className={styles.bar}>
      {rows.map((row, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a row is its place; what stands in it moves
        <div key={index} className={classes(styles.row, isNew(index) && styles.new)}>
          {row.map((reaction) => (
            <FlowReactionChip
              key={reaction.id}
              reaction={reaction}
              isNew={reaction.id === newChip}
              onTap={() => viewModel.onReactionChipTap(reaction)}
            />
          ))}
          {isAddInline && index === rows.length - 1 && addButton}
        </div>
      ))}
      {!isAddInline && addButton}
    </div>
  )
}
