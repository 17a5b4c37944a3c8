import { randomUUID } from 'node:crypto'
import type { Database } from '../server/core/database'
import { addDays, formatDate } from '../shared/dates'
import type { Phone } from './Phone'
import type { World } from './world'

const year = { name: '一整年', periods: 365, saved: 0 }
/** Each of the two has saved so often that 3 + 9 + 9 + 9 coins of hers or his lie there. */
const fiftyYears = { name: '五十年', periods: 18_000, saved: 3999 }

async function addPlan(db: Database, { name, periods, saved }: typeof year): Promise<void> {
  const { id: _, ...bill } = await db.selectFrom('bill').selectAll().executeTakeFirstOrThrow()
  const pair_id = bill.pair_id ?? 0
  const members = await db.selectFrom('pair_member').selectAll().where('pair_id', '=', pair_id).execute()
  const start_day = addDays(formatDate(new Date()), -saved)
  await db.transaction().execute(async (change) => {
    const plan = await change
      .insertInto('plan')
      .values({
        ...{ pair_id, initiator_id: bill.author_id, name, cover: '', method: 'daily', is_confirmed: 1 },
        ...{ target: 200 * periods, unit: 200, start_day, end_day: addDays(start_day, periods - 1) },
      })
      .returning('id')
      .executeTakeFirstOrThrow()
    for (const { user_id: owner_id } of members)
      for (let period = 0; period < saved; period += 1) {
        const day = addDays(start_day, period)
        const saving = { ...bill, owner_id, day, flow_type: 'store', amount: 100, request_id: randomUUID() }
        const { id } = await change
          .insertInto('bill')
          .values(saving)
          .returning('id')
          .executeTakeFirstOrThrow()
        const deposit = { bill_id: id, plan_id: plan.id, owner_id, day, at: `${day} 08:00:00` }
        await change.insertInto('deposit').values(deposit).execute()
      }
  })
}

interface Measured {
  year: number[]
  fiftyYears: number[]
  /** Of a frame in which 60 coins roll. */
  frame: number
}

/** From the tap on a plan's card to its periods. */
export async function measurePlans(world: World, phone: Phone, runs: number): Promise<Measured> {
  const { page } = phone
  const db = await world.database()
  for (const plan of [year, fiftyYears]) await addPlan(db, plan)
  await phone.open()
  await phone.seesHome()
  await phone.openPlans()
  const open = async ({ name }: typeof year) => {
    const start = performance.now()
    await phone.plan(name).click()
    await page.getByRole('region', { name: '存钱进度' }).waitFor()
    return performance.now() - start
  }
  const times = { year: [] as number[], fiftyYears: [] as number[] }
  for (let run = 0; run < runs; run += 1) {
    for (const [key, plan] of Object.entries({ year, fiftyYears })) {
      times[key as keyof typeof times].push(await open(plan))
      await phone.tap('返回')
    }
  }
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  await open(fiftyYears)
  await page.getByRole('img', { name: /硬币/ }).waitFor()
  await phone.setHost('playedTilt', '0.9 -0.4')
  const frame = await page.evaluate(async () => {
    const start = performance.now()
    let frames = 0
    for (; performance.now() < start + 1000; frames += 1) await new Promise(requestAnimationFrame)
    return (performance.now() - start) / frames
  })
  await page.emulateMedia({ reducedMotion: 'reduce' })
  return { ...times, frame }
}
