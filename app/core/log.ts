export const LogLevel = { fine: 500, info: 800, warning: 900, severe: 1000 } as const

export interface LogRecord {
  level: number
  logger: string
  message: string
  error?: unknown
}

export interface Logger {
  fine(message: string): void
  info(message: string): void
  warning(message: string, error?: unknown): void
  severe(message: string, error?: unknown): void
}

const listeners = new Set<(record: LogRecord) => void>()

/** Every record of every named logger, in order. Ends with the returned function. */
export function listenToLog(listener: (record: LogRecord) => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

export function getLogger(name: string): Logger {
  const write = (level: number) => (message: string, error?: unknown) => {
    const record: LogRecord = { level, logger: name, message: maskSecrets(message) }
    if (error !== undefined) record.error = error
    for (const listener of listeners) listener(record)
  }
  return {
    fine: write(LogLevel.fine),
    info: write(LogLevel.info),
    warning: write(LogLevel.warning),
    severe: write(LogLevel.severe),
  }
}

/** Looked for from the start of a word: from each of its letters, a long one would take seconds. */
const secretKey =
  '(?<![\\w-])[\\w-]*(?:token|secret(?:_?id|_?key)?|password|authorization|encryption-key|bodykey|randomkey|phonecode|authcode|smscode)'
/** A quote, also one inside a text that holds JSON itself. */
const quote = '\\\\*["\']'
const secretValue = new RegExp(
  `((?:${quote})?${secretKey}(?:${quote})?\\s*[:=]\\s*)(${quote}[^"'\\\\]*${quote}|(?:Bearer )?[^\\s,;}&]+)`,
  'gi',
)

/** Log files are uploaded on request: no token, code or key may stand in one. */
export function maskSecrets(text: string): string {
  return text.replace(secretValue, '$1***').replace(/Bearer [\w.~+/=-]+/g, 'Bearer ***')
}
