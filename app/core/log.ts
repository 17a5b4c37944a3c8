/** The phone's own side knows more levels than the app writes. */
export const LogLevel = {
  all: 0,
  finest: 300,
  finer: 400,
  fine: 500,
  config: 700,
  info: 800,
  warning: 900,
  severe: 1000,
  shout: 1200,
  off: 2000,
} as const

export interface LogRecord {
  level: number
  logger: string
  message: string
  error?: unknown
}

export interface Logger {
  fine(message: string): void
  info(message: string, error?: unknown): void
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
  '(?<![\\w-])[\\w-]*(?:token|secret(?:_?id|_?key)?|password|authorization|encryption-key|bodykey|randomkey|phonecode|authcode|auth_code|jump_link|smscode|match_code|nickname)'
/** A quote, also one inside a text that holds JSON itself. Of thousands of backslashes each would begin a search through all. */
const quote = '\\\\{0,31}["\']'
const secretValue = new RegExp(
  `((?:${quote})?${secretKey}(?:${quote})?\\s*[:=]\\s*)(${quote}[^"'\\\\]*${quote}|(?:(?:Bearer|Basic) )?[^\\s,;}&]+)`,
  'gi',
)

/** By which somebody is found. The code of an answer, a number, stays. */
const matchCode = new RegExp(
  `(${quote}code${quote}\\s*:\\s*)${quote}[^"'\\\\]*${quote}|(?<=/user/profile/)[^\\s/?"']+`,
  'g',
)
const phoneNumber = /(?<=^|\W|%2B)(?:86)?1[3-9]\d{9}(?!\w)/g

/** Log files are uploaded on request: no token, code or key may stand in one, and no name or number of a person. */
export function maskSecrets(text: string): string {
  return text
    .replace(secretValue, '$1***')
    .replace(/Bearer [\w.~+/=-]+/g, 'Bearer ***')
    .replace(matchCode, '$1***')
    .replace(phoneNumber, '***')
}
