/** What every member has besides its own data, which may name another position. */
export interface Member {
  readonly name: string
  /** The zero-based place in the order of declaration, unless its data names another one. */
  readonly position: number
}

type Members<Data> = { readonly [Name in keyof Data]: Data[Name] & Member & { readonly name: Name } }

type EnumerationOf<Data> = Members<Data> & { readonly members: readonly Members<Data>[keyof Data][] }

/**
 * An enumeration whose members carry data, in the order of the table:
 *
 *   export const FlowType = enumeration('FlowType', { income: { value: 'income', label: '收入' }, … })
 *   export type FlowType = MemberOf<typeof FlowType>
 *   FlowType.income.label, FlowType.members[1], String(FlowType.expense) === 'FlowType.expense'
 */
export function enumeration<const Data extends Record<string, object>>(
  type: string,
  data: Data,
): EnumerationOf<Data> {
  const members = Object.entries(data).map(([name, fields], position) =>
    Object.freeze({ position, ...fields, name, toString: () => `${type}.${name}` }),
  )
  const byName = Object.fromEntries(members.map((member) => [member.name, member]))
  return { ...byName, members } as unknown as EnumerationOf<Data>
}

export type MemberOf<Type extends { members: readonly unknown[] }> = Type['members'][number]
