import { expect, test } from 'vitest'
import { routes } from '../shared/routes'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let anna: Phone

inOneWorld(async (started) => {
  world = started
  anna = await world.phone('anna')
  await anna.signUp('13800000001', '安娜')
})

/** They lead to the home page, which stands there already. */
const leadHome = ['/home', '/debug/ui']

test('every location opens from outside, also without what its page usually gets', async () => {
  const failed: string[] = []
  const { page } = anna
  for (const path of Object.keys(routes)) {
    await anna.openLocation(path)
    if (!leadHome.includes(path)) await page.waitForURL((url) => url.pathname !== '/home')
    await page.waitForTimeout(150)
    const isBroken = await page.getByText('这个页面打了个盹').isVisible()
    const problems = anna.problems.splice(0)
    if (isBroken || problems.length > 0) failed.push(`${path} ${problems}`)
    await anna.openLocation('/home')
    await page.waitForURL((url) => url.pathname === '/home')
  }
  expect(failed).toEqual([])
})
