import { sql } from 'kysely'
import { z } from 'zod'
import { pictureGroups } from '../../../shared/categoryPictures'
import { TMMessageBodyType } from '../../../shared/records/message'
import type { Api, Tell } from '../../core/Api'
import { longestAddress, type Stored } from '../../core/addresses'
import { anyOf } from '../../core/anyOf'
import { type Book, billsOf, bookOf, isWithin, newestFirst } from '../../core/book'
import type { Change, Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { Category, User } from '../../core/schema'
import { othersFirst } from '../../core/Turns'
import { withoutUnseen } from '../account/rules'
import { billChanged } from '../bill/messages'
import { showInBills } from '../bill/showInBills'
import { daysOf, shownBills } from '../bill/shownBill'
import { allDays, lastStretch } from '../bill/stretches'
import { characterKeywords } from '../butler/characterKeywords'
import { requireArrived } from '../match/bringBills'
import { tellNoticesGo } from '../notice/store'
import { reordered } from './rules'
import {
  addCategory,
  arrangeCategories,
  categoriesOf,
  deleteCategory,
  renameCategory,
  requireCategory,
  requireNoneOfOthers,
  shownInBills,
  shownPicture,
  takeBillsOut,
} from './store'

const remarksKept = 3
/** Of a category, to find them. */
const billsRead = 50
/** Others needn't wait until the bills of all are read. */
const categoriesAtOnce = 10
const longestName = 4

const kinds = ['expense', 'income'] as const
const kind = z.enum(kinds, '类目类型不正确')
const ids = z.array(z.number().int(), '类目不正确').max(1000, '类目过多')

const face = z.object({
  name: z
    .string('请输入自定义名称')
    .overwrite(withoutUnseen)
    .trim()
    .min(1, '请输入自定义名称')
    .refine((name) => [...name].length <= longestName, `类目名称不超过${longestName}个字`),
  icon: z.string('请选择自定义图标').max(longestAddress, '请选择自定义图标'),
})
type Face = Pick<Category, 'name' | 'picture'>
const arranged = z.object({ active: ids.default([]), in_active: ids.default([]) })

const deletion = z.object({
  from_type_id: z.number('类目不正确').int('类目不正确'),
  transfer_type: z.literal([1, 2, 3], '转移方式不正确'),
  to_type_id: z.number('类目不正确').int('类目不正确').nullish(),
  transfer_ids: z.array(z.number().int(), '账单不正确').nullish(),
})

const billsQuery = z.object({
  type: z.coerce.number().int(),
  lastID: z.coerce.number().int().default(0),
  limit: z.coerce.number().int().min(1).max(1000).default(500),
})

export function categoryRoutes(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/configs/v2', {}, async ({ caller, origin }) => {
    const book = await bookOf(db, caller.id)
    const categories = await categoriesOf(db, book)
    const uses = await usesOf(db, categories)
    const rules = await rulesOf(db, categories)
    const full = (category: Category) => ({
      id: category.id,
      name: category.name,
      custom: category.custom === 1,
      color: '',
      icon: shownPicture(category, origin),
      count: uses.get(category.id)?.count ?? 0,
      sort: category.sort,
      regular_count: rules.get(category.id) ?? 0,
      remarks: uses.get(category.id)?.remarks ?? [],
    })
    const named = (category: Category) => ({ [category.name]: { image: shownPicture(category, origin) } })

    const of = (kind: string, isActive: number) =>
      categories.filter(({ flow_type, active }) => flow_type === kind && active === isActive)
    const both = <Form>(form: (kind: string) => Form) => ({
      expense: form('expense'),
      income: form('income'),
    })
    return {
      types: both((kind) => of(kind, 1).map(full)),
      types_v2: both((kind) => [...of(kind, 1), ...of(kind, 0)].map(named)),
      types_v3: both((kind) => ({ active: of(kind, 1).map(full), in_active: of(kind, 0).map(full) })),
      store_url: `${origin}/icons/saving.svg`,
      keeper_character_keywords: characterKeywords,
    }
  })

  api.on('GET', '/api/config/icon', {}, async ({ origin }) => ({
    type_icons: pictureGroups.map(({ type, pictures }) => ({
      type,
      urls: pictures.map(({ file }) => shownPicture({ picture: file }, origin)),
    })),
  }))

  const showCategory = (caller: User, id: number) =>
    showInBills(
      api,
      caller.id,
      (db) => db.selectFrom('bill').where('category_id', '=', id),
      (change) => shownInBills(change, id),
    )

  api.on('POST', '/api/config/type', { body: face.extend({ flow_type: kind }) }, async (call) => {
    const { caller, body, stored } = call
    const { id } = await api.once<Face & { id: number }>(call, async (change, tell, made) => {
      const book = await bookOf(change, caller.id)
      // What the partner has made of it meanwhile is the partner's.
      const old = (await categoriesOf(change, book)).find(
        (one) => one.id === made?.id && one.name === made.name && one.picture === made.picture,
      )
      const values = await faceOf(change, book, body, stored, old ?? { flow_type: body.flow_type })
      if (old) await renameCategory(change, book, old.id, values)
      await tellPartner(tell, book, false)
      const id = old?.id ?? (await addCategory(change, book, { ...values, flow_type: body.flow_type }))
      return { id, ...values }
    })
    await showCategory(caller, id)
    return { id }
  })

  api.on('PUT', '/api/config/type/:id{[0-9]+}', { body: face }, async (call) => {
    const id = Number(call.param('id'))
    await api.once(call, async (change, tell) => {
      const book = await bookOf(change, call.caller.id)
      const category = await requireCategory(change, book, id)
      const values = await faceOf(change, book, call.body, call.stored, category)
      await renameCategory(change, book, id, values)
      await tellPartner(tell, book, false)
    })
    await showCategory(call.caller, id)
  })

  const order = z.object({ expense: arranged, income: arranged })
  api.on('PUT', '/api/config/type', { body: order }, (call) =>
    api.once(call, async (change, tell) => {
      const book = await bookOf(change, call.caller.id)
      const categories = await categoriesOf(change, book)
      const lists = kinds.map((kind) =>
        reordered(
          categories.filter(({ flow_type }) => flow_type === kind),
          call.body[kind],
        ),
      )
      if (lists.some(({ active }) => active.length === 0)) throw new Refusal('至少保留一个分类')
      await arrangeCategories(change, book, lists)
      await tellPartner(tell, book, false)
    }),
  )

  api.on('POST', '/api/config/type/delete', { body: deletion }, async (call) => {
    const areMoved = call.body.transfer_type !== 1
    await requireNoneOfOthers(db, await bookOf(db, call.caller.id), call.body.from_type_id, areMoved)
    await api.onceInSteps(call, async (change, tell) => {
      const { from_type_id, transfer_type, to_type_id, transfer_ids } = call.body
      const book = await bookOf(change, call.caller.id)
      await requireArrived(change, book)
      const category = await requireCategory(change, book, from_type_id)
      const others = (await categoriesOf(change, book)).filter(
        ({ id, flow_type, active }) => id !== category.id && flow_type === category.flow_type && active === 1,
      )
      if (others.length === 0) throw new Refusal('至少保留一个分类')

      const target = transfer_type === 1 ? null : await requireCategory(change, book, to_type_id ?? 0)
      if (target?.id === category.id) throw new Refusal('不能转移到要删除的类目')
      if (target && target.flow_type !== category.flow_type) throw new Refusal('只能转移到同一种类目')
      if (transfer_type === 2 && !transfer_ids?.length) throw new Refusal('请选择要转移的数据')
      const moved = transfer_type === 2 ? (transfer_ids ?? []) : undefined
      const ofCategory = change.selectFrom('bill').where('category_id', '=', category.id)
      const { rest, ...stretch } = await lastStretch(ofCategory, allDays)
      const bills = ofCategory.where(isWithin(stretch))
      // Its owner may put one there meanwhile.
      await requireNoneOfOthers(change, book, category.id, areMoved, stretch)
      await tellNoticesGo(change, tell, bills)
      await takeBillsOut(change, book, bills, target, moved)
      if (!rest) {
        await deleteCategory(change, book, category, target)
        await tellPartner(tell, book, true)
      }
      return { rest }
    })
  })

  api.on('GET', '/api/flows/v2', { query: billsQuery }, async ({ caller, query, origin }) => {
    const book = await bookOf(db, caller.id)
    const ofCategory = billsOf(db, book).selectAll().where('category_id', '=', query.type)
    const last = query.lastID && (await ofCategory.where('id', '=', query.lastID).executeTakeFirst())
    // Without it nobody could tell which bills were seen.
    if (last === undefined) throw new Refusal('账单有变化，请重新打开')
    const older = last
      ? ofCategory.where(sql<boolean>`(day, flow_time, id) < (${last.day}, ${last.flow_time}, ${last.id})`)
      : ofCategory
    const bills = await older.$call(newestFirst).limit(query.limit).execute()
    return { list: daysOf(await shownBills(db, bills, origin)) }
  })
}

async function tellPartner(tell: Tell, { partner }: Book, hasChangedBills: boolean): Promise<void> {
  if (!partner) return
  await tell(partner.id, { type: TMMessageBodyType.appConfigChange })
  if (hasChangedBills) await tell(partner.id, billChanged(0))
}

/** Name and picture as they are stored. Refused when another of its kind has the name. */
async function faceOf(
  change: Change,
  book: Book,
  { name, icon }: z.infer<typeof face>,
  stored: Stored,
  category: Pick<Category, 'flow_type'> & Partial<Category>,
): Promise<Face> {
  const isTaken = (await categoriesOf(change, book)).some(
    (other) => other.flow_type === category.flow_type && other.name === name && other.id !== category.id,
  )
  if (isTaken) throw new Refusal('该类目名称已存在')
  const picture = stored(icon).replace(/^\/icons\//, '')
  const isOffered = pictureGroups.some(({ pictures }) => pictures.some(({ file }) => file === picture))
  if (picture !== category.picture && !isOffered) throw new Refusal('请选择自定义图标')
  return { name, picture }
}

/** How often a category was used, and the last remarks written with it. */
async function usesOf(
  db: Database,
  categories: Category[],
): Promise<Map<number, { count: number; remarks: string[] }>> {
  const bills = db.selectFrom('bill').where('category_id', '=', sql<number>`category.id`)
  const newest = bills.select('remark').orderBy('day', 'desc').orderBy('id', 'desc').limit(billsRead)
  const last = db
    .selectFrom(newest.as('newest'))
    .select('remark')
    .distinct()
    .where('remark', '!=', '')
    .limit(remarksKept)
  const uses = new Map<number, { count: number; remarks: string[] }>()
  for (let first = 0; first < categories.length; first += categoriesAtOnce) {
    if (first > 0) await othersFirst()
    const some = categories.slice(first, first + categoriesAtOnce)
    const rows = await db
      .selectFrom('category')
      .where('id', 'in', anyOf(some.map(({ id }) => id)))
      .select([
        'category.id',
        bills.select(({ fn }) => fn.countAll<number>().as('count')).as('count'),
        db.selectFrom(last.as('last')).select(sql<string>`json_group_array(remark)`.as('all')).as('remarks'),
      ])
      .execute()
    for (const { id, count, remarks } of rows)
      uses.set(id, { count: count ?? 0, remarks: JSON.parse(remarks ?? '[]') })
  }
  return uses
}

/** How many scheduled bills a category has; those of both. */
async function rulesOf(db: Database, categories: Category[]): Promise<Map<number, number>> {
  const rows = await db
    .selectFrom('regular_rule')
    .select('category_id')
    .select(({ fn }) => fn.countAll<number>().as('count'))
    .where('category_id', 'in', anyOf(categories.map(({ id }) => id)))
    .groupBy('category_id')
    .execute()
  return new Map(rows.map(({ category_id, count }) => [category_id, count]))
}
