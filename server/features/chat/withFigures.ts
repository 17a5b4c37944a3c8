const digits = '零一二三四五六七八九'
const units: Record<string, number> = { 十: 10, 百: 100, 千: 1000, 万: 10_000 }
/** Before a currency, or from ten on at the end. "一块吃饭" is to eat together. */
const amounts =
  /(?<![第周期之])(?!一块[去来吃喝玩买看逛出回过用住])(?:[零一二两三四五六七八九十百千万]+(?=元|块)|[一二两三四五六七八九]?[十百千万][零一二三四五六七八九十百千万]*(?=[\s，,。；;、！!？?]|$))/g
/** Of "两块五" the last one. */
const tenths = /(?<=\d块)[一二三四五六七八九](?=[\s，,。；;、！!？?毛]|$)/g

/** "晚饭三十五" as "晚饭35": what is dictated comes in characters. */
export function withFigures(text: string): string {
  return text
    .replace(amounts, (numeral) => String(numberOf(numeral) ?? numeral))
    .replace(tenths, (digit) => String(digits.indexOf(digit)))
}

/** "一百二" is 120, "一百零二" 102. Nothing for figures that were only read out. */
function numberOf(numeral: string): number | null {
  let [sum, digit, last] = [0, 0, 10]
  for (const character of numeral.replaceAll('两', '二')) {
    const unit = units[character]
    if (unit === 10_000) [sum, digit, last] = [(sum + digit || 1) * unit, 0, unit]
    else if (unit) [sum, digit, last] = [sum + (digit || 1) * unit, 0, unit]
    else if (digit > 0) return null
    else if (character === '零') last = 10
    else digit = digits.indexOf(character)
  }
  return sum + digit * (last / 10)
}
