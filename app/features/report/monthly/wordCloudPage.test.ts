import { expect, test } from 'vitest'
import { drawnCloud, keepCloud, wordCloudPage, wordsJson } from './wordCloudPage'

test('what people wrote stays a word of the page: it ends no script and fills no other place', () => {
  const words = [
    { name: '</script><script>alert(1)</script>', weight: 2 },
    { name: '{{WIDTH}}$&', weight: 1 },
  ]
  const page = wordCloudPage(wordsJson(words), 'cloudWhite', 335.7, 198.2)
  expect(page).toContain('data-style="cloudWhite" data-width="335" data-height="198"')
  const [, data = ''] = /<p hidden>(.*?)<\/p>/.exec(page) ?? []
  expect(data).not.toMatch(/[<&]/)
  expect(JSON.parse(data)).toEqual(words)
})

test('a drawn cloud is shown again for the same words and style only', () => {
  const picture = 'data:image/png;base64,'
  keepCloud('2026-5', { json: '[1]', style: 'squareYellow', picture })
  expect(drawnCloud('2026-5', '[1]', 'squareYellow')).toBe(picture)
  expect(drawnCloud('2026-5', '[2]', 'squareYellow')).toBeNull()
  expect(drawnCloud('2026-5', '[1]', 'cloudWhite')).toBeNull()
  keepCloud('2026-5', { json: '[1]', style: 'squareYellow', picture: '' })
  expect(drawnCloud('2026-5', '[1]', 'squareYellow')).toBeNull()
})
