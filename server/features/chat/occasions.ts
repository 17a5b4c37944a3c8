import type { Change } from '../../core/database'

/** That a person was told why the butler doesn't answer; it comes again after it was told to. */
export const silence = 'silence '

/** Whether the butler hasn't told this pair of it yet; from now on it has. */
export async function isFirst(change: Change, pair_id: number, occasion: string): Promise<boolean> {
  const added = await change
    .insertInto('chat_occasion')
    .values({ pair_id, occasion })
    .onConflict((again) => again.doNothing())
    .executeTakeFirst()
  return added.numInsertedOrUpdatedRows === 1n
}

/** The occasions that begin so may come again. */
export async function forgetOccasions(change: Change, pairId: number, prefix: string): Promise<void> {
  await change
    .deleteFrom('chat_occasion')
    .where('pair_id', '=', pairId)
    .where('occasion', 'like', `${prefix}%`)
    .execute()
}
