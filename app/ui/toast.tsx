import { Listeners, type Source } from '../core/Observable'
import { single } from '../core/single'
import mascot from './pictures/toast-mascot.svg'
import styles from './toast.module.css'
import { useObservable } from './useObservable'

const shownFor = 2000

class Toasts implements Source<string | null> {
  private readonly listeners = new Listeners()
  private waiting: string[] = []
  private timer: ReturnType<typeof setTimeout> | undefined

  readonly subscribe = this.listeners.subscribe
  readonly getSnapshot = (): string | null => this.waiting[0] ?? null

  show(text: string, replace: boolean): void {
    if (replace) this.waiting = [text]
    else if (this.waiting.at(-1) !== text) this.waiting.push(text)
    if (replace || this.waiting.length === 1) this.showFirst()
  }

  dismiss(text?: string): void {
    const others = text === undefined ? [] : this.waiting.filter((one) => one !== text)
    if (others.length === this.waiting.length) return
    this.waiting = others
    this.showFirst()
  }

  private showFirst(): void {
    clearTimeout(this.timer)
    this.listeners.notify()
    if (this.waiting.length === 0) return
    this.timer = setTimeout(() => {
      this.waiting.shift()
      this.showFirst()
    }, shownFor)
  }
}

const toasts = single(() => new Toasts())

/** One toast waits for the one before it, unless it says the same; with `replace` it takes the place of the one on the screen. */
export function showToast(text: string, { replace = false } = {}): void {
  if (text) toasts().show(text, replace)
}

/** For whoever says the same in another way: only those with that text, or all. */
export const dismissToast = (text?: string): void => toasts().dismiss(text)

export function ToastView() {
  const text = useObservable(toasts())
  return (
    <div className={styles.place} role="status">
      {text !== null && <PictureToastView key={text} text={text} />}
    </div>
  )
}

function PictureToastView({ text }: { text: string }) {
  return (
    <div className={styles.toast}>
      <img src={mascot} alt="" width={56} height={42} />
      <p className="regular14_333333">
        {text
          .split(dates)
          .map((piece, index) => (index % 2 === 0 ? piece : <time key={piece}>{piece}</time>))}
      </p>
    </div>
  )
}

/** They stay on one line. */
const dates = /(\d{4}-\d\d-\d\d|\d+月\d+日)/
