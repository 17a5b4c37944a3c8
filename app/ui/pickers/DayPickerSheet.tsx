import { useState } from 'react'
import { dismissOverlay, showOverlay } from '../overlay'
import { Wheel } from './Wheel'
import { WheelSheet, wideFrame } from './WheelSheet'

interface Options {
  title: string
  description?: string
  items: readonly string[]
  /** The place of the item that is chosen at first. */
  initial: number
  height?: number
}

const tag = 'DayPickerSheet'

/** One wheel with any items. Gives the place of the chosen one, nothing when the sheet was closed. */
export function showDayPickerSheet(options: Options): Promise<number | undefined> {
  return showOverlay<number>(<DayPickerSheet {...options} />, { tag, align: 'bottom' })
}

function DayPickerSheet({ title, description, items, initial, height }: Options) {
  const [index, setIndex] = useState(initial)
  return (
    <WheelSheet
      {...wideFrame}
      title={title}
      description={description}
      height={height}
      onCancel={() => dismissOverlay(tag)}
      onConfirm={() => dismissOverlay(tag, index)}
    >
      <Wheel label={title} items={items} index={index} rowHeight={38} onTurn={setIndex} />
    </WheelSheet>
  )
}
