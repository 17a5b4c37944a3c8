/** A parameter that the server may change without a new release; the caller's default when it didn't. */
export function getOnlineConfig<Value>(_key: string, defaultValue: Value): Value {
  return defaultValue
}
