import { beforeEach, expect, test, vi } from 'vitest'
import { GenderType } from '../../../shared/records/user'
import { appEventBus } from '../../core/AppEventBus'
import type { HttpRequest } from '../../net/HttpClient'
import { answerCalls } from '../../net/testing'
import * as toast from '../../ui/toast'
import { UserInfoChangedEvent } from './events'
import { PersonalInfoViewModel } from './PersonalInfoViewModel'
import { maskedPhoneNumber } from './phoneNumber'
import { userService } from './UserService'
import { userStore } from './UserStore'

let page: PersonalInfoViewModel
let reply: unknown
let calls: HttpRequest[]

beforeEach(() => {
  reply = {}
  calls = answerCalls({ 'PATCH /api/user/profile': () => reply })
  userStore().saveUserInfoJson({ id: 1, nickname: '安娜' })
  page = new PersonalInfoViewModel()
  page.initViewModel()
})

const sentNames = () =>
  calls.flatMap(({ method, body }) => (method === 'PATCH' ? [(body as { nickname: string }).nickname] : []))

test('a name that is too long is shortened, shown and saved as such, however the field is left', async () => {
  page.typeNickname('一二三四五六七')
  // The keyboard's done key, and the loss of the focus that follows it.
  await Promise.all([page.confirmNickname(), page.confirmNickname()])
  expect([page.nickname.value, sentNames()]).toEqual(['一二三四五六', ['一二三四五六']])
  expect(userService().getUserInfo()?.nickname).toBe('一二三四五六')
  page.typeNickname('abcdefghijklm')
  page.disposeViewModel()
  await vi.waitFor(() => expect(sentNames()).toEqual(['一二三四五六', 'abcdefghijkl']))
})

test('an unchanged or empty name is not sent, one that was refused can be sent again', async () => {
  await page.confirmNickname()
  page.typeNickname('')
  await page.confirmNickname()
  expect(sentNames()).toEqual([])
  reply = { code: 500, data: null, msg: '服务器开小差了' }
  page.typeNickname('小安')
  await page.confirmNickname()
  expect(userService().getUserInfo()?.nickname).toBe('安娜')
  reply = {}
  await page.confirmNickname()
  expect([sentNames(), userService().getUserInfo()?.nickname]).toEqual([['小安', '小安'], '小安'])
})

test('a change leaves alone what another window has saved meanwhile, and what is being typed', async () => {
  page.typeNickname('小安')
  userStore().saveUserInfoJson({ id: 1, nickname: '安娜', birthday: '1995-03-02', gender: 2 })
  appEventBus().fireEvent(new UserInfoChangedEvent())
  await vi.waitFor(() => expect(page.birthday.value).toBe('1995-03-02'))
  expect([page.nickname.value, page.gender.value]).toEqual(['小安', GenderType.girl])
  await page.confirmNickname()
  expect(calls.find(({ method }) => method === 'PATCH')?.body).toEqual({ nickname: '小安' })
})

test.each([
  ['', [], ['昵称不能为空']],
  // The server's own words are told with the call.
  ['小安', ['小安'], []],
])('the name %j is refused once, and the page goes without a second word', async (name, sent, words) => {
  const told = vi.spyOn(toast, 'showToast').mockClear().mockReturnValue()
  reply = { code: 400, data: null, msg: '请换一个昵称' }
  page.typeNickname(name)
  await page.confirmNickname()
  page.disposeViewModel()
  expect([sentNames(), told.mock.calls.map(([text]) => text)]).toEqual([sent, words])
})

test.each([
  [null, null],
  ['', null],
  ['123', '***'],
  ['1234', '1234'],
  ['12345678', '****5678'],
  ['123456789', '1****6789'],
  ['+8613812345678', '138****5678'],
])('the number %j shows as %j', (phone, shown) => {
  expect(maskedPhoneNumber(phone)).toBe(shown)
})
