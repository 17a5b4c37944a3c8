/** `npx tsx scripts/guideVideos/record.ts [NAME…]` films the stories anew. Needs ffmpeg and Chromium. */
import { fileURLToPath } from 'node:url'
import { chromium } from 'playwright-core'
import { Film } from './Film'
import { stories } from './stories'

const pathOf = (relative: string) => fileURLToPath(new URL(relative, import.meta.url))
const framesPerSecond = 15
const wanted = process.argv.slice(2)

const browser = await chromium.launch({
  executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
  args: ['--no-sandbox'],
})
const page = await browser.newPage()
await page.addScriptTag({ path: pathOf('./draw.js') })
for (const [name, story] of Object.entries(stories)) {
  if (wanted.length > 0 && !wanted.includes(name)) continue
  const file = pathOf(`../../app/features/capture/videos/${name}.mp4`)
  const film = new Film(file, framesPerSecond)
  const length: number = await page.evaluate(`lengthOf(${JSON.stringify(story)})`)
  for (let frame = 0; frame < length * framesPerSecond; frame += 1) {
    const time = frame / framesPerSecond
    const picture: string = await page.evaluate(`drawFrame(${JSON.stringify(story)}, ${time})`)
    film.add(Buffer.from(picture, 'base64'))
  }
  await film.end()
}
await browser.close()
