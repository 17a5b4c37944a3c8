import { z } from 'zod'
import { LinkType, UpgradeType } from '../../../shared/records/upgrade'

const color = z.union([z.literal(''), z.string().regex(/^[0-9a-f]{8}$/i)]).default('')

/** A new version of the app, as its prompt tells of it. */
export const upgradeOffer = z
  .strictObject({
    version: z.string().regex(/^\d+(\.\d+)*$/),
    title: z.string().default('发现新版本'),
    content: z.string().min(1),
    pop_windows: z.enum(UpgradeType.members.map(({ value }) => value)).default('optional'),
    android_link_type: z.enum(LinkType.members.map(({ value }) => value)).default('download'),
    android_link: z.union([z.literal(''), z.url({ protocol: /^https?$/ })]).default(''),
    /** Alpha, red, green and blue as hexadecimal numbers; the app's own unless told. */
    button_color: color,
    text_color: color,
    progress_color: color,
  })
  .refine(({ android_link, android_link_type }) => android_link || android_link_type === 'appstore', 'a link')

const numbersOf = (version: string) => version.split('.').map((part) => Number(part) || 0)

/** Number by number: 0.10 is newer than 0.9.5. A version that isn't told is the oldest. */
export function isNewer(version: string, than: string): boolean {
  const [offered, present] = [numbersOf(version), numbersOf(than)] as const
  const place = offered.findIndex((number, index) => number !== (present[index] ?? 0))
  return (offered[place] ?? 0) > (present[place] ?? 0)
}
