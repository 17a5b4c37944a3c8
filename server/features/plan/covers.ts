import { storedAddress } from '../../core/addresses'

/** What a plan can look like: files of server/web/fenmo/cover/, in their order. */
export const covers = [
  '一起旅行',
  '我们的家',
  '第一辆车',
  '看演出',
  '去露营',
  '毛孩子',
  '纪念日',
  '应急金',
].map((name, index) => ({ name, path: `/fenmo/cover/${index + 1}.png` }))

/** As it is kept. Without one the first of them will do. */
export const storedCover = (cover: string, origin: string) =>
  storedAddress(cover, origin) || (covers[0]?.path ?? '')
