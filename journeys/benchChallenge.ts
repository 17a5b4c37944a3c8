import type { Phone } from './Phone'
import type { World } from './world'

/** From the tap on the shortcut to the table with today's page, on the 200th day. */
export async function measureChallenge(world: World, phone: Phone, runs: number): Promise<number[]> {
  world.runCommand('sample', 'challenge', '13800000001', '200')
  const page = phone.page.getByRole('main', { name: '习惯养成挑战' })
  await phone.openLocation('/home')
  const times = []
  for (let run = 0; run < runs; run += 1) {
    await phone.button('习惯养成挑战').waitFor()
    await phone.page.waitForTimeout(600)
    const start = performance.now()
    await phone.button('习惯养成挑战').click()
    await page.getByText('今', { exact: true }).waitFor()
    times.push(performance.now() - start)
    await page.getByRole('button', { name: '返回' }).click()
    await page.waitFor({ state: 'detached' })
  }
  return times
}
