import { useEffect } from 'react'
import {
  type ButlerInfo,
  type ButlerTask,
  ButlerTaskStatus,
  ButlerTaskType,
  butlerTaskStatusOf,
} from '../../../../shared/records/butler'
import { CloseButton } from '../../../ui/CloseButton'
import { classes } from '../../../ui/classes'
import { showOverlay } from '../../../ui/overlay'
import { TapGuard } from '../../../ui/TapGuard'
import { showToast } from '../../../ui/toast'
import { useObservable } from '../../../ui/useObservable'
import type { ADScenarioEnum } from '../../ad/ADScenarioEnum'
import { butlerService } from '../ButlerService'
import styles from './ButlerDetailTaskDialog.module.css'
import { onButlerTaskClaim, onButlerTaskGo } from './taskActions'

interface Tasks {
  title: string
  /** By which the sheet can be closed; else by its title. */
  tag?: string
  subtitle?: string
  /** The sheet goes with the last of the tasks. */
  endsEmpty?: boolean
  /** What the videos are watched for. */
  scenario: ADScenarioEnum
  /** Of the butler as it is right now. */
  tasksOf(butler: ButlerInfo): ButlerTask[]
}

/** Ends when the sheet has gone, in whatever way. */
export async function showButlerTaskDialog(tasks: Tasks): Promise<void> {
  await showOverlay((close) => <ButlerDetailTaskDialog {...tasks} close={close} />, {
    tag: `ButlerDetailTaskDialog${tasks.tag ?? tasks.title}`,
    align: 'bottom',
    maskColor: 'transparent',
    keepSingle: true,
  })
}

/** What two people can do for their butler today. */
function ButlerDetailTaskDialog(props: Tasks & { close(): void }) {
  const { title, subtitle, endsEmpty = false, scenario, tasksOf, close } = props
  const butler = useObservable(butlerService().butlerStateStream)
  const tasks = butler ? tasksOf(butler) : []
  const isOver = endsEmpty && tasks.length === 0
  useEffect(() => {
    if (isOver) close()
  }, [isOver, close])

  const run = (task: ButlerTask) => {
    const status = butlerTaskStatusOf(task.status)
    if (status === ButlerTaskStatus.todo) return onButlerTaskGo(task, scenario, close)
    if (status === ButlerTaskStatus.reward) return onButlerTaskClaim(task, close)
    return showToast('今天已经完成任务啦 明天再来噢')
  }
  return (
    <section className={styles.sheet} aria-label={title}>
      <header>
        <h2 className="medium17_333333">{title}</h2>
        {subtitle && <p className="regular15_999999">{subtitle}</p>}
        <CloseButton className={styles.close} size={24} isPale onTap={close} />
      </header>
      <ul>
        {tasks.map((task) => (
          <li key={task.task_id}>
            {task.task_type !== ButlerTaskType.hatch.value && (
              <span className={styles.icon}>{task.icon && <img src={task.icon} alt="" />}</span>
            )}
            <div>
              <h3 className="medium15_333333">{butlerTaskTitle(task)}</h3>
              <p className="medium13_999999">{task.desc}</p>
            </div>
            <TapGuard
              className={classes(styles.action, styles[butlerTaskStatusOf(task.status).name])}
              onTap={() => run(task)}
            >
              {butlerTaskStatusOf(task.status).label}
            </TapGuard>
          </li>
        ))}
      </ul>
    </section>
  )
}

const butlerTaskTitle = ({ title, done, limit }: ButlerTask) => `${title}(${done}/${limit})`
