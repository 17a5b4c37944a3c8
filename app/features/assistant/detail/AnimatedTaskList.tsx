import type { ReactNode } from 'react'
import type { AssistantTaskModel } from '../../../../shared/records/assistant'
import { classes } from '../../../ui/classes'
import { tileHeight } from './AssistantTaskTile'
import type { TaskList } from './TaskList'
import styles from './tasks.module.css'

/** How far apart the rows are, and how one slides to another place. */
export const listStyles = {
  calm: { gap: 16, duration: 440, easing: 'cubic-bezier(0.42, 0, 0.58, 1)', clips: true },
  lively: { gap: 12, duration: 1040, easing: 'cubic-bezier(0, 0, 0.2, 1)', clips: false },
}

interface Props {
  list: TaskList
  style: (typeof listStyles)[keyof typeof listStyles]
  children(task: AssistantTaskModel): ReactNode
}

/** Rows that slide to their new places when the order changes. */
export function AnimatedTaskList({ list, style: { gap, duration, easing, clips }, children }: Props) {
  const tasks = list.tasks.value
  // In the document they never change places: what moves there loses the animation that plays in it.
  const rows = tasks
    .map((task, place) => ({ task, place }))
    .sort((one, other) => one.task.sort - other.task.sort)
  const step = tileHeight + gap
  return (
    <ul
      className={classes(styles.list, clips && styles.clipped)}
      style={{ height: Math.max(0, tasks.length * step - gap) }}
    >
      {rows.map(({ task, place }) => (
        <li
          key={list.keyOf(task)}
          style={{
            height: tileHeight,
            transform: `translateY(${place * step}px)`,
            transitionDuration: `${duration}ms`,
            transitionTimingFunction: easing,
          }}
        >
          {children(task)}
        </li>
      ))}
    </ul>
  )
}
