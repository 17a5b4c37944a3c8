import { enumeration, type MemberOf } from '../../shared/enumeration'

/** Where the body of a titled page begins. */
export const LayoutStyle = enumeration('LayoutStyle', {
  fromTop: { value: 0 },
  fromSafeTop: { value: 1 },
  fromAppBarBottom: { value: 2 },
  custom: { value: 3 },
})
export type LayoutStyle = MemberOf<typeof LayoutStyle>
