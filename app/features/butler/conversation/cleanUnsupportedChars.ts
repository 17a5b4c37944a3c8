import { getLogger } from '../../../core/log'

/** Control characters, and others that nobody sees. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for.
const unsupportedCharPattern = /[\u0000-\u001f\u007f-\u009f\u200b-\u200d\u2060\ufeff\ufff0-\uffff]/

const characters = new Intl.Segmenter(undefined, { granularity: 'grapheme' })

/** What people see as one character goes as a whole, or stays. */
export function cleanUnsupportedChars(text: string): string {
  if (!unsupportedCharPattern.test(text)) return text
  const dropped: string[] = []
  let cleaned = ''
  for (const { segment } of characters.segment(text)) {
    if (unsupportedCharPattern.test(segment)) dropped.push(`'${segment}' (U+${codePointsOf(segment)})`)
    else cleaned += segment
  }
  getLogger('StringSanitizer').info(`clean unsupported chars: ${dropped.join(', ')}`)
  return cleaned
}

const codePointsOf = (character: string) =>
  [...character].map((one) => (one.codePointAt(0) ?? 0).toString(16).toUpperCase().padStart(4, '0')).join(' ')
