/** As much as a row shows well: what other apps write about a payment is rarely worth more. */
export const longestName = 10
const narrow = /[\u0020-\u02af]/

/** Two letters are as wide as one Chinese sign. */
export function widthOf(text: string): number {
  let width = 0
  for (const sign of text) width += narrow.test(sign) ? 0.5 : 1
  return width
}
export const fits = (name: string) => widthOf(name) <= longestName

/** Of a picture's names the app keeps so many signs, also where they are narrow: "OPENAI CHA" of "OPENAI CHATGPT". */
export const hasRoom = (name: string) => [...name].length <= longestName
