/** The field has one line: what was pasted in several stays apart, so that each line of a list is a bill of its own. */
export const joinLines = (pasted: string): string =>
  pasted.trim().replace(/([，,。；;：:]?)\s*[\r\n]\s*/g, (_, pause) => pause || '，')
