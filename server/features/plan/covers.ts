import type { Stored } from '../../core/addresses'
import { Refusal } from '../../core/Refusal'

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
export function storedCover(cover: string, stored: Stored, ...kept: (string | undefined)[]): string {
  const picture = stored(cover, ...kept)
  if (cover && !picture) throw new Refusal('封面地址不正确')
  return picture || (covers[0]?.path ?? '')
}
