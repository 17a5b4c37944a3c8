import { z } from 'zod'

const isPattern = (text: string) => {
  try {
    return Boolean(new RegExp(text, 'i'))
  } catch {
    return false
  }
}
const pattern = z.string().min(1).refine(isPattern, 'a regular expression')
const words = z.string().default('')
const rule = { id: z.int(), matchPattern: z.literal([1, 2]).default(1), source: words }

/**
 * What apps look for in the texts that they send by themselves. Content stops a message; words only mark it, with a tip
 * for its sender and one for the other. What the white list finds in them is harmless.
 */
export const chatRules = z.strictObject({
  whitelistContent: z.array(pattern).default([]),
  riskContent: z.array(z.strictObject({ ...rule, content: pattern, warning: words })).default([]),
  riskWords: z
    .array(z.strictObject({ ...rule, words: pattern, senderTips: words, receiverTips: words }))
    .default([]),
})
