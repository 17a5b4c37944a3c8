const digits = '零一二三四五六七八九'
const units: Record<string, number> = { 十: 10, 百: 100, 千: 1000, k: 1000, 万: 10_000, w: 10_000 }

/** "35", "1,200", "三十五", "两百五" or "1万2", as it may stand in a text. */
export const figure =
  '(?:\\d{1,3}(?:,\\d{3})+(?:\\.\\d+)?|\\d+(?:\\.\\d+)?|[零一二两三四五六七八九十])' +
  '(?:[十百千万]|[kw](?![a-z])|(?<=[\\u4e00-\\u9fff])[零一二两三四五六七八九]|(?<=[十百千万kw])\\d(?![\\d.]))*'

/** "一百二" is 120, "一百零二" 102, "3k5" 3500. Nothing for figures that were only read out. */
export function numberOf(numeral: string): number | null {
  let [sum, current, last] = [0, 0, 10]
  const pieces = numeral
    .toLowerCase()
    .replaceAll(',', '')
    .replaceAll('两', '二')
    .match(/\d+(?:\.\d+)?|./g)
  for (const piece of pieces ?? []) {
    const unit = units[piece]
    if (unit === 10_000) [sum, current, last] = [(sum + current || 1) * unit, 0, unit]
    else if (unit) [sum, current, last] = [sum + (current || 1) * unit, 0, unit]
    else if (current > 0) return null
    else if (piece === '零') last = 10
    else current = digits.includes(piece) ? digits.indexOf(piece) : Number(piece)
  }
  return sum + current * (last / 10)
}
