const graphemes = new Intl.Segmenter('zh', { granularity: 'grapheme' })

/** As people count them: an emoji of several parts is one. */
export const characterCount = (text: string): number => [...graphemes.segment(text)].length
