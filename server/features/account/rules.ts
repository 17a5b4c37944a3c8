import { parseDate } from '../../../shared/dates'
import { longestNickname, nicknameWeight } from '../../../shared/records/user'

export const isPhone = (text: string) => /^\+861[3-9]\d{9}$/.test(text)

/** Control characters, and those that turn round the words beside them: others read the name in notices. */
const unseen = /[\p{Cc}\u202A-\u202E\u2066-\u2069]/gu
export const withoutUnseen = (name: string) => name.replaceAll(unseen, '')

/** Signs without a picture of their own, which join others, and the empty one of Braille. */
const invisible = /[\p{Default_Ignorable_Code_Point}\p{M}\u2800]/gu

/** Somebody who knows a match code could read a stranger's book as its mascot. The app has its name, too. */
const mascotName = /[啾揪楸湫瞅][朵朶垛哚杂]/
/** Or write to them in the name of those who run the app, or of who speaks in it. */
const makersName = /官方|客服|系[统統]|管理[员員]|小助手|小管家/

/** No problem, or what is wrong with a nickname in words for the person. */
export function nicknameProblem(nickname: string): string | null {
  // Some signs look like others.
  const visible = nickname.normalize('NFKC').replaceAll(invisible, '').replaceAll(/\s/g, '')
  if (visible === '') return '昵称不可为空'
  const letters = visible.replaceAll(/\P{L}|\p{Lm}/gu, '')
  if (makersName.test(letters)) return '这个昵称看起来像官方的，换一个吧~'
  if (mascotName.test(letters)) return '这个昵称是小啾朵的，换一个吧~'
  if (nickname !== withoutUnseen(nickname)) return '昵称里有无法显示的字符'
  return nicknameWeight(nickname) > longestNickname ? '昵称最多6个字符' : null
}

export function isBirthday(text: string): boolean {
  const day = parseDate(text)
  return day !== null && day <= new Date()
}
