import { parseDate } from '../../../shared/dates'
import { longestNickname, nicknameWeight } from '../../../shared/records/user'

export const isPhone = (text: string) => /^\+861[3-9]\d{9}$/.test(text)

/** No problem, or what is wrong with a nickname in words for the person. */
export function nicknameProblem(nickname: string): string | null {
  if (nickname.trim() === '') return '昵称不可为空'
  return nicknameWeight(nickname) > longestNickname ? '昵称最多6个字符' : null
}

export function isBirthday(text: string): boolean {
  const day = parseDate(text)
  return day !== null && day <= new Date()
}
