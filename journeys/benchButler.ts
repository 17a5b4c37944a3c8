import type { Phone } from './Phone'
import type { World } from './world'

/** From the knock on one phone to the bear on the other, which watches the egg crack. */
export async function measureHatching(
  world: World,
  anna: Phone,
  ben: Phone,
  runs: number,
): Promise<number[]> {
  const times = []
  for (let run = 0; run < runs; run += 1) {
    world.runCommand('sample', 'butler', '13800000001', 'egg', '0')
    for (const phone of [anna, ben]) {
      await phone.openLocation('/home')
      await phone.openLocation('/butler/butler_v2')
      await phone.sees('快来帮小管家破壳吧')
    }
    await anna.page.waitForTimeout(600)
    const start = performance.now()
    await anna.button('小管家的蛋').click()
    await ben.page.getByRole('main', { name: '小管家聊天' }).waitFor()
    times.push(performance.now() - start)
  }
  return times
}

/** ms of a frame while the bear breathes on its page. */
export async function measureFigure(phone: Phone): Promise<number> {
  const { page } = phone
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  await phone.openLocation('/butler/butler_detail_page')
  await page.waitForTimeout(2000)
  const frame = await page.evaluate(async () => {
    const start = performance.now()
    let frames = 0
    for (; performance.now() < start + 2000; frames += 1) await new Promise(requestAnimationFrame)
    return (performance.now() - start) / frames
  })
  await page.emulateMedia({ reducedMotion: 'reduce' })
  return frame
}
