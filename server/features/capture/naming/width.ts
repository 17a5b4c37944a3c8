/** Whom a payment went to and what it was for: what other apps write besides is rarely worth more. */
const longestName = 16
/** The app keeps no more of a name in a picture. */
const longestInPictures = 10
const narrow = /[\u0020-\u02af]/

let room = longestName
let roomInPictures = longestInPictures

/** How much a name has, as long as the names of pictures are looked for. */
export const roomOfNames = () => room

/** Finds names as short as those in pictures have to be. */
export function forPictures<Found>(find: () => Found): Found {
  const before = room
  room = roomInPictures
  try {
    return find()
  } finally {
    room = before
  }
}

/** Finds what such a name has room for behind its first signs. */
export function behind<Found>(first: string, find: () => Found): Found {
  roomInPictures = longestInPictures - [...first].length
  try {
    return forPictures(find)
  } finally {
    roomInPictures = longestInPictures
  }
}

/** Two letters are as wide as one Chinese sign. */
export function widthOf(text: string): number {
  let width = 0
  for (const sign of text) width += narrow.test(sign) ? 0.5 : 1
  return width
}
export const fits = (name: string) => widthOf(name) <= room
/** Nothing of it has to go anywhere. */
export const isBrief = (name: string) => widthOf(name) <= longestInPictures

/** Of a picture's names the app keeps so many signs, also where they are narrow: "OPENAI CHA" of "OPENAI CHATGPT". */
export const hasRoom = (name: string) => [...name].length <= roomInPictures
