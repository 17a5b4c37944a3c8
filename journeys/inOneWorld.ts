import { basename } from 'node:path'
import { afterAll, beforeAll, beforeEach, expect, onTestFailed, vi } from 'vitest'
import { World } from './world'

/**
 * The journeys of a file follow each other in one world, so none goes on after one that has failed. What went wrong
 * unseen fails them at the end.
 */
export function inOneWorld(
  begin: (world: World) => Promise<void>,
  options?: Parameters<typeof World.start>[0],
): void {
  let world: World
  let hasFailed = false
  beforeAll(async () => {
    world = await World.start(options)
    await begin(world)
  })
  beforeEach(({ skip, task }) => {
    skip(hasFailed, 'an earlier journey has failed')
    onTestFailed(async () => {
      hasFailed = true
      const folder = await world.photograph(basename(task.file.name, '.journey.ts'))
      console.error(`"${task.name}" has failed: what the phones showed lies in ${folder}`)
    })
  })
  afterAll(async () => {
    await world.end()
    expect(world.problems).toEqual([])
  })
}

/** Another person's phone shows it by itself, a moment later. */
export const soon = (check: () => Promise<void>, timeout = 15_000) =>
  vi.waitFor(check, { timeout, interval: 100 })
