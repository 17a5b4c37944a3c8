const graphemes = new Intl.Segmenter('zh', { granularity: 'grapheme' })

/** As people count them: an emoji of several parts is one. */
export const characterCount = (text: string): number => [...graphemes.segment(text)].length

export const firstCharacters = (text: string, count: number): string =>
  text.length <= count
    ? text
    : Array.from(graphemes.segment(text), ({ segment }) => segment)
        .slice(0, count)
        .join('')
