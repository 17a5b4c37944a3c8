import { getLogger } from '../../core/log'

/** Runs one task after another. */
export class SerialTaskQueue {
  private readonly tasks: (() => Promise<void>)[] = []
  private isRunning = false

  add(task: () => Promise<void>): void {
    this.tasks.push(task)
  }

  async runTasks(): Promise<void> {
    if (this.isRunning) return
    this.isRunning = true
    for (let task = this.tasks.shift(); task; task = this.tasks.shift()) {
      await task().catch((error) => {
        const stack = error instanceof Error ? error.stack : ''
        getLogger('SerialTaskQueue').severe(`Task error: ${error}\n${stack}`, error)
      })
    }
    this.isRunning = false
  }
}
