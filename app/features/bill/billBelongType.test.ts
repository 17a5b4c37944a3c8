import { expect, test } from 'vitest'
import { BillBelongType } from '../../../shared/records/bill'
import { userStore } from '../account/UserStore'
import { billBelongOfAmountUser } from './billBelongType'

test.each([
  [11, BillBelongType.self],
  [22, BillBelongType.ta],
  [33, BillBelongType.together],
  [0, BillBelongType.together],
  [null, BillBelongType.together],
])('a bill of the user %j is %s', (user, belongs) => {
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveFriendInfoJson({ id: 22 })
  expect(billBelongOfAmountUser(user)).toBe(belongs)
})
