const mainlandMobile = /^(13[0-9]|14[01456879]|15[0-35-9]|16[2567]|17[0-8]|18[0-9]|19[0-35-9])\d{8}$/

export function phoneDigits(text: string): string {
  return text.replaceAll(/\D/g, '').slice(0, 11)
}

export function isMainlandMobileNumber(text: string): boolean {
  return mainlandMobile.test(text.replaceAll(' ', ''))
}

/** Groups of 3, 4 and 4: "138 0000 0001". */
export function formatPhoneNumber(text: string): string {
  const digits = phoneDigits(text)
  return [digits.slice(0, 3), digits.slice(3, 7), digits.slice(7)].filter(Boolean).join(' ')
}
