import { numberOf } from '../../chat/reading/figures'

const wide = /[－＋]?[０-９](?:[０-９．／：－]*[０-９])?/g
const numeral = '[一二三四五六七八九十廿]'
const dayInWords = new RegExp(`^((?:20\\d{2}年)?)(${numeral}{1,2})月(${numeral}{1,3})(?=[日号])`, 'gmu')

/** "１２月１日", "－３５．５０" and "十二月一日" as others write them. */
export const withPlainDigits = (text: string) =>
  /[０-９]|月[一二三四五六七八九十廿]/.test(text)
    ? text
        .replace(wide, (digits) => digits.normalize('NFKC'))
        .replace(dayInWords, (_, year, month, day) => `${year}${numberOf(month)}月${numberOf(day)}`)
    : text
