/** 1.12.3 as 11203; -1 for what is no version. */
function versionNumber(version: string): number {
  const [first = '', ...rest] = version.split('.')
  const digits =
    first +
    rest
      .slice(0, 2)
      .map((part) => part.padStart(2, '0'))
      .join('')
  return /^-?\d+$/.test(digits) ? Number(digits) : -1
}

export function isLowerVersion(version: string, than: string): boolean {
  return versionNumber(version) < versionNumber(than)
}
