import type { ReactNode } from 'react'
import type { AssistantTaskModel } from '../../../../shared/records/assistant'
import { AnimatedMoveList } from './AnimatedMoveList'
import { tileHeight } from './AssistantTaskTile'
import type { TaskList } from './TaskList'

/** How far apart the rows are, and how one slides to another place. */
export const listStyles = {
  calm: { gap: 16, moveDuration: 440, easing: 'cubic-bezier(0.42, 0, 0.58, 1)', clips: true },
  lively: { gap: 12, moveDuration: 1040, easing: 'cubic-bezier(0, 0, 0.2, 1)', clips: false },
}

interface Props {
  list: TaskList
  style: (typeof listStyles)[keyof typeof listStyles]
  children(task: AssistantTaskModel): ReactNode
}

export function AnimatedTaskList({ list, style, children }: Props) {
  return (
    <AnimatedMoveList
      {...style}
      items={list.tasks.value}
      keyOf={list.keyOf}
      compare={(one, other) => one.sort - other.sort}
      itemExtent={tileHeight()}
      onMoved={list.putTask}
      controller={list.rows}
    >
      {children}
    </AnimatedMoveList>
  )
}
