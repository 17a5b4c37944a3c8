import styles from './RollingNumberText.module.css'

const fewest = 5

/** Digits that roll from those of the template to those of the number. */
export function RollingNumberText({ template, value }: { template: string; value: string }) {
  const width = Math.max(value.length, fewest)
  const from = template.padStart(width)
  const characters = Array.from(value.padStart(width), (to, index) => ({ from: from[index] ?? '', to }))
  return (
    <span className={styles.number} role="img" aria-label={value}>
      {characters.map((character, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a digit is its place in the number
        <Character key={index} {...character} />
      ))}
    </span>
  )
}

function Character({ from, to }: { from: string; to: string }) {
  if (!isDigit(to)) return to
  return <RollingDigit from={isDigit(from) ? Number(from) : 0} to={Number(to)} />
}

const isDigit = (character: string) => /^\d$/.test(character)

/** Turns up to 9 and back down to its digit. */
export function RollingDigit({ from, to }: { from: number; to: number }) {
  return (
    <span className={styles.digit} aria-hidden>
      <span className={styles.strip}>
        {digitsBetween(from, to).map((digit, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a digit may come twice
          <span key={index}>{digit}</span>
        ))}
      </span>
    </span>
  )
}

export function digitsBetween(from: number, to: number): number[] {
  const up = Array.from({ length: 10 - from }, (_, step) => from + step)
  return [...up, ...Array.from({ length: 9 - to }, (_, step) => 8 - step)]
}
