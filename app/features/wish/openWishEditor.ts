import { appRouter } from '../../core/router'
import { trackWishBubble } from './trackWishBubble'

/** A new wish. */
export function openWishEditor(): Promise<unknown> {
  trackWishBubble('气泡创建')
  return appRouter().push('/home/wish_create')
}
