import { expect, test, vi } from 'vitest'
import { type AppLocale, appLocaleManager, simplifiedChinese } from '../AppLocaleManager'
import { followAppLanguage, loadPackageTexts, packageText } from './packageTexts'

test('the packages speak the language of the app', async () => {
  followAppLanguage()
  expect(packageText('mx_im', 'copySuccessful')).toBe('Copy successfully')
  appLocaleManager().applyAppLanguage(simplifiedChinese)
  await vi.waitFor(() => expect(packageText('mx_im', 'copySuccessful')).toBe('复制成功'))
  expect(packageText('mx_sop', 'sopBugTypeLabel', '记账')).toBe('Bug类型：记账')
  expect(packageText('mx_login', 'sendLater', 60)).toBe('60S后可发送')
})

test.each<[AppLocale, string]>([
  [{ language: 'en', country: 'US' }, 'Cancel'],
  [{ language: 'zh_Hant' }, '取消'],
  [{ language: 'th', country: 'TH' }, 'ยกเลิก'],
  [{ language: 'fr', country: 'FR' }, 'キャンセル'],
  [{ language: 'zh', country: 'CN' }, 'キャンセル'],
  [{ language: 'zh', script: 'Hant', country: 'TW' }, 'キャンセル'],
])('after Japanese, %o says "%s"', async (locale, text) => {
  await loadPackageTexts({ language: 'ja' })
  await loadPackageTexts(locale)
  expect(packageText('mx_sop', 'sopCancel')).toBe(text)
})

test('a text that a language lacks is English', async () => {
  vi.doMock('./ko', () => ({ texts: { mx_im: { copy: '복사' } } }))
  await loadPackageTexts({ language: 'ko' })
  expect([packageText('mx_im', 'copy'), packageText('mx_im', 'recall')]).toEqual(['복사', 'Recall'])
  expect(packageText('mx_sop', 'sopBugTypeLabel', 'A')).toBe('Bug Type: A')
})
