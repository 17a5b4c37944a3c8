import { z } from 'zod'

/** Phones are told them, as each company's kit there asks for its own. */
export const vendorKeys = z.strictObject({
  umengIos: z.string().default('7c1e9a40d2b85f3167ae0c94'),
  umengAndroid: z.string().default('e83b0f5a16c7d924b0e57a13'),
  xiaomi: z.string().default('6190837245108'),
  vivo: z.string().default('a41f07c3e9d2658b1f70e4a3c96d0b27'),
  oppo: z.string().default('3fd29a07b5c81e64d0a7f3b21c95e480'),
  oppoSecret: z.string().default(''),
})
