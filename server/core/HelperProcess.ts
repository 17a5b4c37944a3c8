import { type ChildProcess, fork } from 'node:child_process'
import type { Socket } from 'node:net'
import { fileURLToPath } from 'node:url'
import { logTo } from './output'
import { Turns } from './Turns'

interface Limits {
  /** ms: whoever answers later is ended. */
  longest: number
  /** MB that its JavaScript may take. */
  memory?: number
  /** How many people are served at once, each by a process of its own. */
  atOnce?: number
}

const idleFor = 30_000
const root = fileURLToPath(new URL('../..', import.meta.url))

/**
 * Work that takes much time or memory, or content that might break what reads it: in a process of its own, which ends
 * when it has nothing to do. Its script calls `answerQuestions`.
 */
export class HelperProcess<Question, Answer> {
  /** Processes that wait for work, each until its end. */
  private readonly idle = new Map<ChildProcess, ReturnType<typeof setTimeout>>()
  private readonly turns: Turns
  private readonly tell = logTo(console.error)

  constructor(
    private readonly script: URL,
    private readonly limits: Limits,
  ) {
    this.turns = new Turns({ all: limits.atOnce ?? 1, waiting: 5 })
  }

  /** For people in turn. Fails when the process ends without an answer. */
  ask(userId: number, question: Question): Promise<Answer> {
    return this.turns.take(userId, () => this.askNow(question))
  }

  private askNow(question: Question): Promise<Answer> {
    const [child = this.start()] = this.idle.keys()
    this.forget(child)
    return new Promise<Answer>((resolve, reject) => {
      const tooLate = setTimeout(() => child.kill('SIGKILL'), this.limits.longest)
      const end = (finish: () => void) => {
        clearTimeout(tooLate)
        child.off('message', take).off('exit', fail).off('error', fail)
        finish()
      }
      const take = (answer: unknown) =>
        end(() => {
          this.idle.set(child, setTimeout(() => this.end(child), idleFor).unref())
          resolve(answer as Answer)
        })
      const fail = (reason: unknown, signal?: string) =>
        end(() => reject(new Error(`the process ended with ${signal ?? reason}`)))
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
      silent: true,
    })
    // A library may quote there what it couldn't read.
    for (const output of [child.stdout, child.stderr] as Socket[])
      output.on('data', (text) => this.tell(String(text).trimEnd())).unref()
    // The server may end without waiting for it; it ends by itself then.
    child.unref()
    child.channel?.unref()
    // Also while it waits for work, as when the machine runs out of memory.
    child.on('exit', () => this.forget(child)).on('error', () => this.forget(child))
    return child
  }

  private forget(child: ChildProcess): void {
    clearTimeout(this.idle.get(child))
    this.idle.delete(child)
  }

  private end(child: ChildProcess): void {
    this.forget(child)
    child.disconnect()
  }
}
