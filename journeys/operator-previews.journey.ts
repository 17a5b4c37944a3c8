import { expect, test } from 'vitest'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'

let anna: Phone
let credential: string

inOneWorld(async (world) => {
  ;({ anna } = await world.samplePair())
  credential = world.runCommand('operator').trim()
  await anna.openLocation('/auto_home_screen')
})

async function load(id: string): Promise<void> {
  await anna.page.getByLabel('cms配置的素材id').fill(id)
  await anna.tap('确认')
}

test('only an operator gets a script, and one that is not written yet shows nothing', async () => {
  const field = anna.page.getByLabel('运营凭证')
  await field.fill('operator:guess')
  await load('1')
  await anna.sees('运营凭证不正确')
  expect(await anna.button('AI聊天').count()).toBe(0)
  await field.fill(credential)
  await load('3')
  await anna.sees('暂无数据')
  await load(' 1\t')
  await anna.button('AI聊天').waitFor()
  expect(await field.count()).toBe(0)
})

test('a chat plays, and answers what its script knows', async () => {
  await anna.tap('AI聊天')
  const chat = anna.page.getByRole('log')
  await chat.getByText('周末好呀').waitFor()
  for (const words of ['午饭25 ', '午饭25']) {
    await anna.page.getByLabel('消息').fill(words)
    await anna.tap('发送')
  }
  await chat.getByText('记账成功').waitFor()
  expect(await chat.getByText('辛苦啦').count()).toBe(1)
  await anna.tellApp({ type: 'systemBack' })
})

test('comments play below the bills of their day', async () => {
  await load('2')
  await anna.tap('账单详情')
  const comments = anna.page.getByRole('region', { name: '评论' })
  await comments.getByText('下次记得叫上我～').waitFor()
  await anna.button(/说点什么吧/).click()
  await anna.page.getByRole('textbox', { name: '说点什么吧' }).fill('有一杯是给你的')
  await anna.page.getByRole('dialog').getByRole('button', { name: '评论' }).click()
  await comments.getByText('那没事了！').waitFor()
  expect((await comments.getByRole('listitem').allTextContents()).at(-2)).toBe('我：有一杯是给你的')
})
