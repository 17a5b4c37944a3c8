import type { JsonObject } from '../../../shared/json'
import { WishItemPageModel } from '../../../shared/records/plan'
import { single } from '../../core/single'
import { apiGet } from '../../net/apiRequest'

const loaded = single((): { pages: readonly WishItemPageModel[] } => ({ pages: [] }))

/** The things that people save for. They are asked for until they have come. */
export async function loadWishItems(): Promise<readonly WishItemPageModel[]> {
  const { pages } = loaded()
  if (pages.length > 0) return pages
  const reply = await apiGet<JsonObject[]>('/api/wish/item')
  loaded().pages = reply.dataOnSuccess?.map(WishItemPageModel.fromJson) ?? []
  return loaded().pages
}
