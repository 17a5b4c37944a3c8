import { afterAll, beforeAll, expect, test } from 'vitest'
import { aBill, type Person, startTestServer, type TestServer } from '../../testing'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

const codeOf = async (person: Person) =>
  (await person.send<{ code: string }>('GET', '/api/match/code')).data.code

test('two people match by code, and what each had entered alone is in their book', async () => {
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  await anna.send('POST', '/api/flows', aBill({ amount: 100 }))
  await ben.send('POST', '/api/flows', aBill({ amount: 20 }))
  const code = await codeOf(ben)
  expect(code).toMatch(/^\d{1,8}$/)

  const face = await anna.send('GET', `/api/user/profile/${code}`)
  expect(face.data).toEqual({ avatar: '', gender: 0, nickname: expect.any(String) })
  expect((await anna.send('POST', '/api/match', { code })).code).toBe(200)
  for (const person of [anna, ben]) {
    const { data } = await person.send('GET', '/api/flows?year=2026&month=12')
    expect(data).toMatchObject({ total_expense: 120 })
  }
})

test('own, unknown and taken codes are refused, and guessing ends', async () => {
  const { ben } = await server.aPair()
  const anna = await server.aPerson()
  const refusal = async (code: string) => (await anna.send('POST', '/api/match', { code })).msg
  expect(await refusal(await codeOf(anna))).toBe('不能和自己匹配哦~')
  expect(await refusal(await codeOf(ben))).toBe('对方已经有搭子啦~')
  for (let count = 0; count < 10; count += 1) expect(await refusal('1')).toBe('匹配码不存在，请检查后重试')
  expect(await refusal('1')).toBe('匹配码错误次数过多，请10分钟后再试')
})
