/** Of a text that is nothing else. */
export const wholeNumber = (text: string | null): number | null =>
  /^[+-]?\d{1,15}$/.test(text ?? '') ? Number(text) : null
