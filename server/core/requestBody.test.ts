import { expect, test } from 'vitest'
import { contentOf } from './requestBody'

const fields = (boundary: string, count = 1) =>
  Array.from(
    { length: count },
    (_, index) => `--${boundary}\r\nContent-Disposition: form-data; name="${index}"\r\n\r\n午饭\r\n`,
  ).join('')
const form = (boundary: string, count?: number) => `${fields(boundary, count)}--${boundary}--\r\n`
const read = (content: string, parameters: string) =>
  contentOf(Buffer.from(content), `multipart/form-data; ${parameters}`, null)

test('a form is read by the boundary that was looked for, whatever else its type names', async () => {
  expect(await read(form('x'), 'boundary=x')).toEqual({ 0: '午饭' })
  expect(await read(form('x y'), 'boundary="x y"')).toEqual({ 0: '午饭' })
  const long = 'a'.repeat(71)
  for (const other of [`BOUNDARY=${long}`, `boundary=${long}`, `boundary="${long}"`]) {
    expect(await read(form(long), `${other}; boundary=x`)).toEqual({})
    expect(await read(form('x'), `${other}; boundary=x`)).toEqual({ 0: '午饭' })
  }
})

test.each([
  ['too many fields', form('x', 60)],
  ['a head without end', `--x\r\n${'a:\r\n'.repeat(10_000)}\r\n午饭\r\n--x--`],
  ['a last one without end', `${fields('x')}--x\r\n${'a:\r\n'.repeat(10_000)}`],
])('%s: reading such a form would keep everybody waiting', async (_what, content) => {
  await expect(read(content, 'boundary=x')).rejects.toThrow('请求内容不正确')
})

const json = (content: unknown) => contentOf(Buffer.from(JSON.stringify(content)), 'application/json', null)
const list = <Item>(length: number, make: (index: number) => Item) =>
  Array.from({ length }, (_, i) => make(i))

test.each([
  ['a name for each value', Object.fromEntries(list(2000, (i) => [`k${i}`, 0]))],
  ['a name for each object', list(2000, (i) => ({ [`k${i}`]: 0 }))],
  ['half a million texts', list(500_000, (i) => `text ${i}`)],
])('%s: reading that would keep everybody waiting', async (_what, content) => {
  await expect(json(content)).rejects.toThrow('请求内容不正确')
})

test('the bills of the longest file are read', async () => {
  const bill = Object.fromEntries(list(30, (i) => [`field ${i}`, '午饭']))
  const bills = { list: list(10_000, () => bill) }
  expect(await json(bills)).toEqual(bills)
})
