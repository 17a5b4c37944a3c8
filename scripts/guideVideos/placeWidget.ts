/** `npx tsx scripts/guideVideos/placeWidget.ts` films the built app's phone. Needs ffmpeg and Chromium. */
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { Locator } from 'playwright-core'
import { World } from '../../journeys/world'
import { Film } from './Film'

const pathOf = (relative: string) => fileURLToPath(new URL(relative, import.meta.url))
const framesPerSecond = 12

const world = await World.start()
const { anna } = await world.samplePair()
const { page } = anna

const film = new Film(
  pathOf('../../app/features/widget/place-a-widget.mp4'),
  framesPerSecond,
  '-vf',
  'scale=360:-2',
)
const finger = { x: 250, y: 620 }

async function show(seconds: number, move = (_progress: number) => {}, size = 1): Promise<void> {
  const frames = Math.round(seconds * framesPerSecond)
  for (let frame = 1; frame <= frames; frame += 1) {
    move(frame / frames)
    await page.evaluate(
      ({ x, y, size }) => {
        const picture = document.getElementById('finger')
        if (picture) picture.style.transform = `translate(${x}px, ${y}px) scale(${size})`
      },
      { ...finger, size },
    )
    film.add(await page.screenshot({ type: 'jpeg', quality: 95 }))
  }
}

async function tap(place: Locator): Promise<void> {
  await place.waitFor()
  const box = await place.boundingBox()
  if (!box) throw new Error('nothing to tap')
  const from = { ...finger }
  const to = { x: box.x + box.width / 2, y: box.y + box.height / 2 }
  await show(0.7, (progress) => {
    const part = 1 - (1 - progress) ** 3
    finger.x = from.x + (to.x - from.x) * part
    finger.y = from.y + (to.y - from.y) * part
  })
  await show(0.2, undefined, 0.85)
  await place.click()
  await page.waitForTimeout(400)
}

try {
  await anna.tellApp({ type: 'openHomeScreen' })
  await page.addStyleTag({ content: '[aria-label="手机通知"] { display: none }' })
  const drawing = readFileSync(pathOf('../../app/ui/pictures/finger.svg'), 'base64')
  await page.evaluate((drawing) => {
    const style = 'position: fixed; left: -17px; top: -4px; z-index: 2147483647; pointer-events: none'
    const picture = `<img id="finger" alt="" src="data:image/svg+xml;base64,${drawing}" style="${style}">`
    document.body.insertAdjacentHTML('beforeend', picture)
  }, drawing)
  await show(0.8)
  await tap(anna.button('编辑主屏幕'))
  await show(0.4)
  await tap(anna.button('添加小组件'))
  // The list comes after ten seconds, which nobody wants to watch.
  const choice = page.getByRole('button', { name: '去安装' }).filter({ visible: true }).first()
  await show(0.8)
  await choice.waitFor()
  await page.waitForTimeout(400)
  await show(0.8)
  await tap(choice)
  await page.getByRole('button', { name: '记一笔 餐饮' }).waitFor()
  await show(2.5)
  await film.end()
} finally {
  await world.end()
}
