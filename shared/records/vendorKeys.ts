import { lenient, record, type ValueOf } from '../record'

/** By which other companies know the app: one counts its users, the others bring pushes to their phones. */
export const VendorKeys = record({
  umengIos: lenient.text,
  umengAndroid: lenient.text,
  xiaomi: lenient.text,
  vivo: lenient.text,
  oppo: lenient.text,
  oppoSecret: lenient.text,
})
export type VendorKeys = ValueOf<typeof VendorKeys>
