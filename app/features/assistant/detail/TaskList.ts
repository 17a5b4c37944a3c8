import type { AssistantTaskModel } from '../../../../shared/records/assistant'
import { getLogger } from '../../../core/log'
import { Observable } from '../../../core/Observable'
import { compareByOrder, orderForReveal } from '../taskOrder'
import type { AnimatedMoveListState } from './AnimatedMoveList'

/** The steps in which a task turns over, with their ms. */
const turns = {
  /** A tile pops. */
  pop: [['popping', 560]],
  /** A card is filled from its left end, and turned. */
  flip: [
    ['open', 360],
    ['filling', 2000],
    ['turning', 160],
    ['turned', 960],
  ],
} as const

/** How a task is drawn; "turned" is what has become done under the person's eyes. */
export type TaskFace = (typeof turns)[keyof typeof turns][number][0] | 'done'

const pauseAfterMove = 440

/** One list of the page as it is drawn. What was just done turns over, one by one, and moves up to what was done before. */
export class TaskList {
  readonly tasks = new Observable<readonly AssistantTaskModel[]>([])
  private readonly turning = new Observable<{ key: string | number; face: TaskFace } | null>(null)
  private readonly turned = new Set<string | number>()
  private isTurning = false
  readonly observables = [this.tasks, this.turning]
  /** What draws the tasks, while it is shown. */
  readonly rows: { current: AnimatedMoveListState | null } = { current: null }

  /** Nobody sees the page: what still waits turns over when it shows again. */
  isCovered = false

  constructor(
    readonly keyOf: (task: AssistantTaskModel) => string | number,
    private readonly wait: (duration: number) => Promise<void>,
  ) {}

  faceOf(task: AssistantTaskModel): TaskFace {
    const key = this.keyOf(task)
    const turning = this.turning.valueOrNull
    if (turning?.key === key) return turning.face
    if (!task.shownAsReceived) return 'open'
    return this.turned.has(key) ? 'turned' : 'done'
  }

  /** Turns over what waits for it, also what comes in meanwhile. False while it does so already. */
  async reveal(way: keyof typeof turns, onRevealed: (task: AssistantTaskModel) => void): Promise<boolean> {
    if (this.isTurning) return false
    this.isTurning = true
    for (let next = this.nextToTurn(); next && !this.isCovered; next = this.nextToTurn()) {
      const key = this.keyOf(next)
      for (const [face, duration] of turns[way]) {
        this.turning.value = { key, face }
        await this.wait(duration)
      }
      // By now the server may call it open again.
      const task = this.tasks.value.find((one) => this.keyOf(one) === key && one.revealPending)
      if (task) {
        this.turned.add(key)
        const done = { ...task, shownAsReceived: true, revealPending: false }
        this.tasks.value = this.tasks.value.map((one) => (one === task ? done : one))
        onRevealed(done)
      }
      this.turning.value = null
      if (task && this.moveUp(key, way)) await this.wait(pauseAfterMove)
    }
    this.isTurning = false
    return true
  }

  private nextToTurn(): AssistantTaskModel | undefined {
    return this.tasks.value.filter(({ revealPending }) => revealPending).sort(compareByOrder)[0]
  }

  /** To where it will stand once it is collected. False when it stands there. */
  private moveUp(key: string | number, way: keyof typeof turns): boolean {
    const tasks = this.tasks.value
    const placeIn = (list: readonly AssistantTaskModel[]) => list.findIndex((one) => this.keyOf(one) === key)
    const [from, to] = [placeIn(tasks), placeIn(orderForReveal([...tasks]))]
    if (from === to) return false
    if (way === 'pop') this.swapTasks(from, to)
    else if (this.rows.current) this.rows.current.moveItem(from, to)
    else this.putTask(from, to)
    return true
  }

  /** A tile changes places with the one that stands there; a card has the others make room. */
  private swapTasks(from: number, to: number): void {
    const tasks = this.tasks.value
    const places = new Map([
      [from, to],
      [to, from],
    ])
    this.tasks.value = tasks.map((task, place) => tasks[places.get(place) ?? place] ?? task)
    noteMove(from, to)
  }

  readonly putTask = (from: number, to: number): void => {
    noteMove(from, to)
    const tasks = [...this.tasks.value]
    tasks.splice(to, 0, ...tasks.splice(from, 1))
    this.tasks.value = tasks
  }
}

const noteMove = (from: number, to: number) =>
  getLogger('AssistantDetailViewModel').fine(`Swapped ${from} with ${to}`)
