const forgets = new Set<() => void>()

/**
 * A value of which the app has one: made at its first use, kept until the process ends.
 *
 *   export const appEventBus = single(() => new AppEventBus())
 */
export function single<Value>(make: () => Value): () => Value {
  let made: { value: Value } | null = null
  forgets.add(() => {
    made = null
  })
  return () => {
    made ??= { value: make() }
    return made.value
  }
}

/** Everything made by `single` is made anew at its next use, as after a restart. For tests. */
export function forgetSingles(): void {
  for (const forget of forgets) forget()
}
