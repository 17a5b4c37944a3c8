import type { ReactNode } from 'react'
import { type AssistantTaskModel, AssistantTaskType } from '../../../../shared/records/assistant'
import { classes } from '../../../ui/classes'
import next from '../../../ui/icons/next.svg'
import point from '../../../ui/icons/point.svg'
import { UnderlinedText } from '../../../ui/marks'
import { GifPlayerView } from '../../../ui/motion/GifPlayerView'
import taskCompleted from '../../../ui/pictures/task-completed.gif'
import { adaptHeight } from '../../../ui/screen'
import { TapGuard } from '../../../ui/TapGuard'
import { isTaskUncompleted } from '../taskOrder'
import { HighlightedBracketText } from './HighlightedBracketText'
import type { TaskFace } from './TaskList'
import styles from './tasks.module.css'

export const tileHeight = () => adaptHeight(74)

export interface TileProps {
  task: AssistantTaskModel
  face: TaskFace
  onTap(isWithoutExpenses?: boolean): unknown
}

export function AssistantTaskTile(props: TileProps) {
  const { task, onTap } = props
  return (
    <TurningTile {...props}>
      <TitleWithPoints task={task} />
      <div className={styles.row}>
        <Description task={task} />
        <NoExpenseLink task={task} onTap={onTap} />
      </div>
    </TurningTile>
  )
}

export function CompactAssistantTaskTile(props: TileProps) {
  const { task, onTap } = props
  return (
    <TurningTile {...props}>
      <div className={styles.row}>
        <span className={styles.title}>{task.title}</span>
        <NoExpenseLink task={task} onTap={onTap} />
        <Arrow />
      </div>
      <Description task={task} />
    </TurningTile>
  )
}

/** Is filled with colour from one end to the other before it turns over. */
export function FlipTaskCard(props: TileProps) {
  const { task, onTap } = props
  return (
    <TurningTile {...props} className={styles.card}>
      <TitleWithPoints task={task} />
      <div className={styles.row}>
        <Description task={task} />
        <NoExpenseLink task={task} onTap={onTap} className={styles.chip} />
      </div>
    </TurningTile>
  )
}

/** What a task asks for, and behind it the words for whoever has done it. */
function TurningTile({
  task,
  face,
  onTap,
  className,
  children,
}: TileProps & { className?: string; children: ReactNode }) {
  const isOpen = face !== 'turned' && face !== 'done'
  return (
    <div className={classes(styles.tile, className, styles[face])}>
      <div className={styles.front} aria-hidden={!isOpen} inert={!isOpen}>
        <TapGuard className={styles.hitArea} aria-label={task.title} onTap={() => onTap()} />
        {children}
      </div>
      <p className={styles.back} aria-hidden={isOpen}>
        {task.feedback}
      </p>
      {face === 'turned' && (
        <div className={styles.fireworks}>
          <GifPlayerView source={taskCompleted} width={3 * tileHeight()} height={3 * tileHeight()} />
        </div>
      )}
    </div>
  )
}

const Arrow = () => <img className={styles.arrow} src={next} alt="" width={16} height={16} />

function TitleWithPoints({ task: { kind, title, points } }: { task: AssistantTaskModel }) {
  return (
    <div className={styles.row}>
      <span className={styles.title}>{title}</span>
      {kind === AssistantTaskType.daily && (
        <span className={styles.points}>
          <img src={point} alt="积分" width={14} height={14} />+{points}
        </span>
      )}
      <Arrow />
    </div>
  )
}

function Description({ task: { kind, remark, sub_title, current, target } }: { task: AssistantTaskModel }) {
  return (
    <p className={styles.description}>
      {kind === AssistantTaskType.daily ? (
        <HighlightedBracketText>{remark}</HighlightedBracketText>
      ) : (
        `${sub_title && `${sub_title} `}单日 ${current}/${target}`
      )}
    </p>
  )
}

/** Somebody who has spent nothing today has no bill to enter. */
function NoExpenseLink({ task, onTap, className }: Omit<TileProps, 'face'> & { className?: string }) {
  if (task.task_type !== 'account' || !isTaskUncompleted(task)) return null
  return (
    <TapGuard className={classes(styles.noExpense, className)} onTap={() => onTap(true)}>
      {className ? '暂无支出' : <UnderlinedText>暂无支出</UnderlinedText>}
    </TapGuard>
  )
}
