import { expect, test, vi } from 'vitest'
import { type AppLocale, appLocaleManager, localeFromCode, simplifiedChinese } from '../AppLocaleManager'
import { followAppLanguage, isSupportedLocale, loadPackageTexts, packageText } from './packageTexts'
// Loading it takes long on a busy machine.
import './zh_Hans_CN'

test('the packages speak the language of the app', async () => {
  followAppLanguage()
  expect(packageText('mx_im', 'copySuccessful')).toBe('Copy successfully')
  appLocaleManager().applyAppLanguage(simplifiedChinese)
  await vi.waitFor(() => expect(packageText('mx_im', 'copySuccessful')).toBe('复制成功'))
  expect(packageText('mx_sop', 'sopBugTypeLabel', '记账')).toBe('Bug类型：记账')
  expect(packageText('mx_login', 'sendLater', 60)).toBe('60S后可发送')
  appLocaleManager().applyAppLanguage({ language: 'fr' })
  expect(appLocaleManager().currentLocale).toEqual(simplifiedChinese)
})

test.each<[string, AppLocale]>([
  ['zh_Hans_CN', simplifiedChinese],
  ['zh_Hant_TW', { language: 'zh', script: 'Hant' }],
  ['zh_CN', { language: 'zh_CN' }],
])('the code "%s" names %o', (code, locale) => expect(localeFromCode(code)).toEqual(locale))

test('a language is supported in every country', () => {
  const languages = ['zh', 'en', 'fr', 'zh_CN']
  expect(languages.filter((language) => isSupportedLocale({ language, country: 'TW' }))).toEqual(['zh', 'en'])
})

test.each<[AppLocale, string]>([
  [{ language: 'en', country: 'US' }, 'Cancel'],
  [{ language: 'en-us' }, 'Cancel'],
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
