/** "MXAuthInfo(id: 7, isNew: false)": how a record shows in logs. What must stay secret isn't given. */
export function textForm(name: string, fields: object): string {
  const shown = Object.entries(fields).map(([key, value]) => `${key}: ${value}`)
  return `${name}(${shown.join(', ')})`
}
