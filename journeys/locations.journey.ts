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

test('every location opens from outside, also without what its page usually gets', async () => {
  const failed: string[] = []
  const { page } = anna
  for (const path of Object.keys(routes)) {
    const before = page.url()
    await anna.openLocation(path)
    // A few lead to the page that stands there already.
    const hasOpened = await page
      .waitForURL((url) => url.href !== before, { timeout: 3000 })
      .then(
        () => true,
        () => false,
      )
    await page.waitForTimeout(150)
    const isBroken = await page.getByText('这个页面打了个盹').isVisible()
    const problems = anna.problems.splice(0)
    if (isBroken || problems.length > 0) failed.push(`${path} ${problems}`)
    if (hasOpened) await anna.tellApp({ type: 'systemBack' })
  }
  expect(failed).toEqual([])
})
