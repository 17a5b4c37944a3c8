import type { Category } from '../../core/schema'

interface Order {
  active: number[]
  in_active: number[]
}

/**
 * Categories of one kind as a phone has arranged them. It may not know all: those that it doesn't name keep their
 * place, and ids that aren't theirs count for nothing.
 */
export function reordered(
  categories: Pick<Category, 'id' | 'active'>[],
  { active, in_active }: Order,
): Order {
  const known = new Set(categories.map(({ id }) => id))
  const first = new Set(active.filter((id) => known.has(id)))
  const second = new Set(in_active.filter((id) => known.has(id) && !first.has(id)))
  const withUnnamed = (named: Set<number>, isActive: number) => {
    const order = [...named]
    const before = categories.filter((category) => category.active === isActive)
    for (const [place, { id }] of before.entries()) {
      if (!first.has(id) && !second.has(id)) order.splice(place, 0, id)
    }
    return order
  }
  return { active: withUnnamed(first, 1), in_active: withUnnamed(second, 0) }
}
