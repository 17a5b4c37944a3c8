import { type ChildProcess, fork } from 'node:child_process'
import { fileURLToPath } from 'node:url'
import { Turns } from './Turns'

interface Limits {
  /** ms: whoever answers later is ended. */
  longest: number
  /** MB that its JavaScript may take. */
  memory?: number
}

const idleFor = 30_000
const root = fileURLToPath(new URL('../..', import.meta.url))

/**
 * Work that takes much time or memory, or content that might break what reads it: in a process of its own, which ends
 * when it has nothing to do. Its script calls `answerQuestions`.
 */
export class HelperProcess<Question, Answer> {
  private child: ChildProcess | null = null
  private idle: ReturnType<typeof setTimeout> | undefined
  private readonly turns = new Turns({ all: 1, waiting: 5 })

  constructor(
    private readonly script: URL,
    private readonly limits: Limits,
  ) {}

  /** One after another, for people in turn. Fails when the process ends without an answer. */
  ask(userId: number, question: Question): Promise<Answer> {
    return this.turns.take(userId, () => this.askNow(question))
  }

  private askNow(question: Question): Promise<Answer> {
    clearTimeout(this.idle)
    const child = this.child ?? this.start()
    return new Promise<Answer>((resolve, reject) => {
      const tooLate = setTimeout(() => child.kill('SIGKILL'), this.limits.longest)
      const end = (finish: () => void) => {
        clearTimeout(tooLate)
        child.off('message', take).off('exit', fail).off('error', fail)
        finish()
      }
      const take = (answer: unknown) =>
        end(() => {
          this.idle = setTimeout(() => this.end(), idleFor)
          this.idle.unref()
          resolve(answer as Answer)
        })
      const fail = (reason: unknown, signal?: string) =>
        end(() => {
          this.forget(child)
          reject(new Error(`the process ended with ${signal ?? reason}`))
        })
      child.once('message', take).once('exit', fail).once('error', fail)
      child.send(question as object)
    })
  }

  private start(): ChildProcess {
    const { memory } = this.limits
    const child = fork(this.script, {
      cwd: root,
      execArgv: ['--import', 'tsx', ...(memory ? [`--max-old-space-size=${memory}`] : [])],
      serialization: 'advanced',
    })
    // The server may end without waiting for it; it ends by itself then.
    child.unref()
    child.channel?.unref()
    // Also while it waits for work, as when the machine runs out of memory.
    child.on('exit', () => this.forget(child)).on('error', () => this.forget(child))
    this.child = child
    return child
  }

  private forget(child: ChildProcess): void {
    if (this.child === child) this.child = null
  }

  private end(): void {
    this.child?.disconnect()
    this.child = null
  }
}
