import type { SelectQueryBuilder } from 'kysely'
import { Refusal } from './Refusal'
import type { Schema } from './schema'

/** Before something is added: whoever loads an endless list makes all others wait. */
export async function requireRoom<Table extends keyof Schema>(
  list: SelectQueryBuilder<Schema, Table, object>,
  most: number,
  things: string,
): Promise<void> {
  const { count } = await list.select(({ fn }) => fn.countAll<number>().as('count')).executeTakeFirstOrThrow()
  if (count >= most) throw new Refusal(`最多 ${most} ${things}，先删除一些吧~`)
}
