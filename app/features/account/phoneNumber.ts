const mainlandMobile = /^(13[0-9]|14[01456879]|15[0-35-9]|16[2567]|17[0-8]|18[0-9]|19[0-35-9])\d{8}$/

/** What is pasted, or filled in by the phone, often begins with the country's code. */
export function phoneDigits(text: string): string {
  const digits = text.replaceAll(/\D/g, '').replace(/^(00)?86(?=1\d{10})/, '')
  return digits.slice(0, 11)
}

export function isMainlandMobileNumber(text: string): boolean {
  return mainlandMobile.test(text.replaceAll(' ', ''))
}

/** Groups of 3, 4 and 4: "138 0000 0001". */
export function formatPhoneNumber(text: string): string {
  const digits = phoneDigits(text)
  return [digits.slice(0, 3), digits.slice(3, 7), digits.slice(7)].filter(Boolean).join(' ')
}

/** "138****0001". Nothing without a number. */
export function maskedPhoneNumber(phone: string | null | undefined): string | null {
  if (!phone) return null
  const hidden = '*'.repeat(Math.min(phone.length < 4 ? phone.length : phone.length - 4, 4))
  const shown = phone.length < 4 ? '' : phone.slice(-4)
  return (phone.slice(0, Math.max(0, phone.length - 8)) + hidden + shown).replaceAll('+86', '')
}
