/** Text that anybody may have written, as one line that a terminal only shows: what would steer it is spelled out. */
export const printable = (text: string): string =>
  text.replace(/(?!\t)[\p{Cc}\p{Zl}\p{Zp}\u202a-\u202e\u2066-\u2069]/gu, (character) =>
    character === '\n' ? '\\n' : `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`,
  )

/** Characters; a whole stack has fewer. */
const longest = 5000
/** Characters: anybody can cause lines, and a service keeps all of them in a file. */
const mostAMinute = 100_000

/** The server's log. No line looks like several, but for what goes on further to the right, as stacks do. */
export function logTo(write: (line: string) => void) {
  let begin = 0
  let written = 0
  let leftOut = 0
  return (text: string): void => {
    if (Date.now() >= begin + 60_000) {
      if (leftOut > 0) write(`${leftOut} more lines came within a minute.`)
      begin = Date.now()
      written = 0
      leftOut = 0
    }
    const line = text
      .slice(0, longest)
      .split(/\n(?= {2})/)
      .map(printable)
      .join('\n')
    written += line.length
    if (written <= mostAMinute) write(line)
    else leftOut += 1
  }
}
