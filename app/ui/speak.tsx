import { ValueNotifier } from '../core/Observable'
import { single } from '../core/single'
import { useObservable } from './useObservable'

const spoken = single(() => new ValueNotifier({ text: '', count: 0 }))

/** A screen reader says it: for what others see change on the screen. */
export function speak(text: string): void {
  spoken().value = { text, count: spoken().value.count + 1 }
}

export function SpokenText() {
  const { text, count } = useObservable(spoken())
  return (
    <p className="unseen" role="status">
      {/* The same words are said again. */}
      <span key={count}>{text}</span>
    </p>
  )
}
