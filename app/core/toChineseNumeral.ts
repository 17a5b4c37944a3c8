const digits = '零一二三四五六七八九'
const units = ['', '十', '百', '千', '万']

/** "十五", "一百零五"; from a hundred thousand on as it is. */
export function toChineseNumeral(value: number): string {
  const figures = String(value)
  if (value === 0 || figures.length > units.length) return value === 0 ? '零' : figures
  return Array.from(figures, (figure, index) => {
    const unit = figure === '0' ? '' : units[figures.length - 1 - index]
    return `${digits[Number(figure)]}${unit}`
  })
    .join('')
    .replace(/零+/g, '零')
    .replace(/零$/, '')
    .replace(/^一十/, '十')
}
