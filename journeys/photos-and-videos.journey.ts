import { expect, test } from 'vitest'
import { inOneWorld } from './inOneWorld'
import type { Phone } from './Phone'
import { phonePhoto } from './photo'
import type { World } from './world'

let world: World
let anna: Phone

inOneWorld(
  async (started) => {
    world = started
    anna = await world.phone('anna')
    await anna.signUp('13800000001', '安娜')
  },
  { isForDevelopers: true },
)

/** What the phone says when it is asked for the photos. */
const answers = { no: 0, yes: 1, never: 4 }
const phoneAnswers = (answer: keyof typeof answers) => anna.setHost('permission.photos', answers[answer])

const sample = (name: string) => anna.page.getByRole('region', { name, exact: true })
const shows = (name: string, answer: string) =>
  expect.poll(() => sample(name).getByRole('status').textContent()).toBe(answer)

let lastOpened = 0
/** A button doesn't listen twice within half a second. */
async function open(name: string): Promise<void> {
  await anna.page.waitForTimeout(Math.max(0, lastOpened + 550 - Date.now()))
  await sample(name).getByRole('button', { name: '打开' }).click()
  lastOpened = Date.now()
}

/** A dialog takes no answer in its first moment. */
async function answerDialog(button: string): Promise<void> {
  await anna.button(button).waitFor()
  await anna.page.waitForTimeout(350)
  await anna.button(button).click()
  await anna.page.getByRole('dialog').waitFor({ state: 'detached' })
}

test('photos: explained, refused, refused for good, and allowed in the settings', async () => {
  const photo = await phonePhoto(anna.page)
  await anna.openLocation('/debug/ui?group=photos')
  await phoneAnswers('no')
  await open('pickAlbumImages')
  await answerDialog('关闭')
  await shows('pickAlbumImages', '[]')

  await open('pickAlbumImages')
  await answerDialog('下一步')
  await anna.tap('返回啾朵口袋')
  await shows('pickAlbumImages', '[]')

  await phoneAnswers('never')
  await open('pickAlbumImages')
  await answerDialog('下一步')
  await shows('pickAlbumImages', '[]')
  await open('pickAlbumImages')
  await answerDialog('下一步')
  await anna.page.getByRole('switch', { name: '照片和视频' }).click()
  const text = { name: 'notes.txt', mimeType: 'text/plain', buffer: Buffer.from('no picture') }
  await anna.chooseFiles(() => anna.tap('返回啾朵口袋'), [text, photo])
  await shows('pickAlbumImages', '["photo.jpg 3024×4032"]')

  await phoneAnswers('never')
  await open('saveImageToAlbum')
  await answerDialog('关闭')
  await anna.sees('保存失败，请先修改权限')
  await phoneAnswers('yes')
  const [download] = await Promise.all([anna.page.waitForEvent('download'), open('saveImageToAlbum')])
  expect(download.suggestedFilename()).toMatch(/\.jpg$/)
  await anna.sees('已保存至本地相册')
})

/** Shape and colours of the picture that the crop sample shows. */
const cutPicture = () =>
  anna.page.getByRole('img', { name: '裁剪结果' }).evaluate(async (image: HTMLImageElement) => {
    await image.decode()
    const { naturalWidth: width, naturalHeight: height } = image
    const context = new OffscreenCanvas(width, height).getContext('2d')
    context?.drawImage(image, 0, 0)
    const isRed = (y: number) => (context?.getImageData(width / 2, y, 1, 1).data[0] ?? 0) > 128
    return { width, height, colors: [10, height - 10].map((y) => (isRed(y) ? 'red' : 'blue')) }
  })

test.each([
  ['正方形', 3024],
  ['4:3', 2268],
])('a phone photo cut to the shape %s stays upright; two taps make one picture', async (shape, height) => {
  const cropPage = anna.page.getByRole('main', { name: '裁剪图片' })
  await sample('openImageCropPage').getByRole('combobox').selectOption(shape)
  await open('openImageCropPage')
  await anna.button('取消').click()
  await cropPage.waitFor({ state: 'detached' })
  await shows('openImageCropPage', '没有结果')
  await open('openImageCropPage')
  await anna.button('完成').dblclick()
  await cropPage.waitFor({ state: 'detached' })
  expect(await cutPicture()).toEqual({ width: 3024, height, colors: ['red', 'blue'] })
})

/** Two fingers that go apart while both move down. */
async function pinchOut(): Promise<void> {
  const session = await anna.page.context().newCDPSession(anna.page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', spread?: number) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: spread ? [-1, 1].map((side, id) => ({ x: 180 + side * spread, y: 300 + spread, id })) : [],
    })
  await touch('touchStart', 30)
  for (const spread of [60, 90, 150]) await touch('touchMove', spread)
  await touch('touchEnd')
}

test('two fingers zoom a photo; pulled down 100 points it springs back, 101 points close it', async () => {
  const preview = anna.page.getByRole('main', { name: '照片预览' })
  const { mouse } = anna.page
  const pull = async (distance: number) => {
    await mouse.move(180, 300)
    await mouse.down()
    await mouse.move(180, 300 + distance, { steps: 5 })
    await mouse.up()
  }
  await open('/photo_preview')
  const photo = preview.getByRole('img', { name: '照片1' })
  const width = async () => (await photo.boundingBox())?.width ?? 0
  await expect.poll(width).toBe(375)
  // Until a photo has come nobody knows how large it gets.
  await preview.getByRole('progressbar').waitFor({ state: 'detached' })
  await photo.click({ trial: true })
  await pinchOut()
  await expect.poll(width).toBeGreaterThan(500)
  await pull(100)
  await anna.page.waitForTimeout(400)
  expect(await preview.count()).toBe(1)
  await pull(101)
  await preview.waitFor({ state: 'detached' })
})

test('videos in a page rest for the dialog, for another page and in the background, and stay so', async () => {
  await anna.tap('返回')
  await anna.openLocation('/debug/ui?group=videos')
  const videos = sample('VideoWidget')
  const playing = videos.getByRole('button', { name: '暂停视频' })
  const count = (expected: number) => expect.poll(() => playing.count()).toBe(expected)
  const start = async () => {
    for (const video of [0, 1]) await videos.getByRole('button').nth(video).click()
    await count(2)
  }

  await start()
  await open('showVideoDialog')
  await count(0)
  await anna.page.getByRole('dialog').getByRole('button', { name: '返回' }).click()
  await anna.page.getByRole('dialog').waitFor({ state: 'detached' })

  await start()
  await anna.openLocation('/photo_preview')
  const preview = anna.page.getByRole('main', { name: '照片预览' })
  await preview.getByRole('button', { name: '返回' }).click()
  await preview.waitFor({ state: 'detached' })
  await count(0)

  await start()
  await anna.setHost('background', true)
  await count(0)
  await anna.setHost('background', false)
  await anna.page.waitForTimeout(200)
  expect(await playing.count()).toBe(0)
})
