export interface Currency {
  /** As people read it; it names the currency in requests too. */
  code: string
  symbol: string
  /** The file of its picture below /icons/flags/. */
  flag: string
}

/** The first one holds as long as nobody has chosen another. */
export const currencies: readonly Currency[] = [
  { code: '人民币（CNY）', symbol: '¥', flag: 'cn.svg' },
  { code: '美元（USD）', symbol: '$', flag: 'us.svg' },
  { code: '欧元（EUR）', symbol: '€', flag: 'eu.svg' },
  { code: '英镑（GBP）', symbol: '£', flag: 'gb.svg' },
  { code: '日元（JPY）', symbol: 'JP¥', flag: 'jp.svg' },
  { code: '港币（HKD）', symbol: 'HK$', flag: 'hk.svg' },
  { code: '韩元（KRW）', symbol: '₩', flag: 'kr.svg' },
  { code: '新加坡元（SGD）', symbol: 'S$', flag: 'sg.svg' },
  { code: '泰铢（THB）', symbol: '฿', flag: 'th.svg' },
  { code: '加拿大元（CAD）', symbol: 'C$', flag: 'ca.svg' },
  { code: '澳大利亚元（AUD）', symbol: 'A$', flag: 'au.svg' },
  { code: '马来西亚林吉特（MYR）', symbol: 'RM', flag: 'my.svg' },
]

export function currencyOf(code: string | undefined): Currency {
  return currencies.find((currency) => currency.code === code) ?? (currencies[0] as Currency)
}
