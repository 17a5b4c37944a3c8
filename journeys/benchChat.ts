import { sql } from 'kysely'
import type { Phone } from './Phone'
import type { World } from './world'

const messagesInChat = 10_000
const chat = ({ page }: Phone) => page.getByRole('log', { name: '聊天记录' })

async function openChat(phone: Phone): Promise<void> {
  await phone.openLocation('/home')
  // The first two commands of a phone may overtake each other.
  await phone.seesHome()
  await phone.openLocation('/butler/butler_v2')
  await phone.page.getByLabel('消息').waitFor()
}

/** From the tap on "发送" to the bill's card on the partner's phone. */
export async function measureSpokenBill(
  world: World,
  anna: Phone,
  ben: Phone,
  runs: number,
): Promise<number[]> {
  world.runCommand('sample', 'butler', '13800000001', 'bear', '60', '60')
  // It talks once it knows what to call the two.
  await sql`insert or replace into butler_nickname (pair_id, user_id, nickname)
    select pair_id, user_id, '朋友' from butler join pair_member using (pair_id) where ended_at is null`.execute(
    await world.database(),
  )
  for (const phone of [anna, ben]) await openChat(phone)
  const times = []
  for (let run = 1; run <= runs; run += 1) {
    await anna.page.getByLabel('消息').fill(`午饭 ${run}.33`)
    await anna.page.waitForTimeout(600)
    const start = performance.now()
    await anna.button('发送').click()
    await chat(ben).getByText(`-¥${run}.33`).waitFor()
    times.push(performance.now() - start)
  }
  return times
}

/** From the way into a long chat to its newest message: on this phone, and on one that has nothing of it yet. */
export async function measureLongChat(world: World, phone: Phone, runs: number) {
  const db = await world.database()
  await sql`with recursive line (number) as (select 1 union all select number + 1 from line where number < ${messagesInChat})
    insert into chat_message (id, number, pair_id, sender_id, body, attributes, at)
    select last + number, last + number, pair_id, null, json_object('text', '第' || number || '句'), '{"em_ignore_notification":true}',
      ${Date.now()} - (${messagesInChat} - number) * 60000
    from line, chat_series, (select max(pair_id) as pair_id from butler)`.execute(db)
  await sql`update chat_series set last = last + ${messagesInChat}`.execute(db)
  const newest = chat(phone).getByText(`第${messagesInChat}句`, { exact: true })
  const open = async () => {
    await phone.openLocation('/home')
    await phone.page.waitForTimeout(1000)
    const start = performance.now()
    await phone.openLocation('/butler/butler_v2')
    await newest.waitFor()
    return performance.now() - start
  }
  // It catches up first.
  await phone.open()
  await phone.seesHome()
  await open()
  const times = []
  for (let run = 0; run < runs; run += 1) times.push(await open())
  await phone.page.evaluate(() => indexedDB.deleteDatabase('phone.chat'))
  await phone.open()
  await phone.seesHome()
  return { times, first: await open() }
}
