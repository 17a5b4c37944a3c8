import { type ChildProcess, fork } from 'node:child_process'
import { writeFile } from 'node:fs/promises'
import type { Socket } from 'node:net'
import { getPriority, setPriority } from 'node:os'
import { fileURLToPath } from 'node:url'
import { logTo } from './output'
import { countFromNow, type From, Turns } from './Turns'

interface Limits {
  /** ms for a question: whoever answers later is ended. */
  longest: number
  /** MB that its JavaScript may take. All that it has in memory may be twice as much. */
  memory?: number
  /** How many people are served at once, each by a process of its own. */
  atOnce?: number
  /** Others come first where the machine has too few cores for all. */
  isPatient?: boolean
}

/** How far they stand behind the server, and the end of the line. */
const [behind, farBehind, last] = [5, 15, 19]

const idleFor = 30_000
/** ms, also on a busy machine */
const longestStart = 60_000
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
  ask(userId: number, question: Question, from?: From): Promise<Answer> {
    return this.turns.take(userId, () => this.askNow(question), from)
  }

  private async askNow(question: Question): Promise<Answer> {
    const [waiting] = this.idle.keys()
    if (waiting) this.forget(waiting)
    const child = waiting ?? this.start()
    // The first thing that it says is that it is ready.
    if (!waiting) await nextWordOf(child, longestStart)
    countFromNow()
    child.send(question as object)
    const answer = await nextWordOf(child, this.limits.longest)
    this.idle.set(child, setTimeout(() => this.end(child), idleFor).unref())
    return answer as Answer
  }

  private start(): ChildProcess {
    const { memory } = this.limits
    const child = fork(this.script, memory ? [String(2 * memory)] : [], {
      cwd: root,
      // It serves one person after the other: no library finds in new memory what it has had of somebody else.
      execArgv: [
        '--import',
        'tsx',
        '--zero-fill-buffers',
        ...(memory ? [`--max-old-space-size=${memory}`] : []),
      ],
      serialization: 'advanced',
      silent: true,
    })
    const place = getPriority() + (this.limits.isPatient ? farBehind : behind)
    if (child.pid) setPriority(child.pid, Math.min(place, last))
    // Where the machine runs out of memory Linux ends this one first, and not the server. Others know no such file.
    writeFile(`/proc/${child.pid}/oom_score_adj`, '1000').catch(() => {})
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

function nextWordOf(child: ChildProcess, longest: number): Promise<unknown> {
  return new Promise((resolve, reject) => {
    const tooLate = setTimeout(() => child.kill('SIGKILL'), longest)
    const end = (finish: () => void) => {
      clearTimeout(tooLate)
      child.off('message', take).off('exit', fail).off('error', fail)
      finish()
    }
    const take = (word: unknown) => end(() => resolve(word))
    const fail = (reason: unknown, signal?: string) =>
      end(() => reject(new Error(`the process ended with ${signal ?? reason}`)))
    child.once('message', take).once('exit', fail).once('error', fail)
  })
}
