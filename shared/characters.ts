const graphemes = new Intl.Segmenter('zh', { granularity: 'grapheme' })

/** What one character may take at most: those of an emoji family are many. */
export const longestCharacter = 40

/**
 * As people count them: an emoji of several parts is one. Twice the text takes four times as long, so check its length
 * before if it comes from outside.
 */
export const characterCount = (text: string): number => [...graphemes.segment(text)].length

export const firstCharacters = (text: string, count: number): string =>
  text.length <= count
    ? text
    : Array.from(graphemes.segment(text), ({ segment }) => segment)
        .slice(0, count)
        .join('')
