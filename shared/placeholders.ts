/**
 * Fills "%1", "%2" … in the order in which they stand; the number itself says nothing. Values that go into a
 * path must be encoded by the caller.
 */
export function formatPlaceholders(template: string, values: readonly unknown[]): string {
  let next = 0
  return template.replace(/%\d+/g, (placeholder) =>
    next < values.length ? String(values[next++]) : placeholder,
  )
}
