/** Runs only the last of a burst of actions, half a second after it was asked for. */
export class Debouncer {
  private timer: ReturnType<typeof setTimeout> | undefined

  debounce(action: () => void): void {
    this.cancelDebounce()
    this.timer = setTimeout(action, 500)
  }

  readonly cancelDebounce = (): void => clearTimeout(this.timer)
}
