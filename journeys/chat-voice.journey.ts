import { expect, test } from 'vitest'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'

let anna: Phone
let ben: Phone

inOneWorld(async (world) => {
  ;({ anna, ben } = await world.samplePair())
  await playMicrophone(anna)
  for (const phone of [anna, ben]) await phone.openLocation('/butler/butler_v2')
  await anna.tap('语音输入')
  await anna.answer('去打开')
})

interface MicrophoneWindow extends Window {
  microphones: MediaStreamTrack[]
}

/** It takes a moment to open, as a real one does. */
const playMicrophone = ({ page }: Phone) =>
  page.evaluate(() => {
    const window = globalThis.window as unknown as MicrophoneWindow
    window.microphones = []
    navigator.mediaDevices.getUserMedia = async () => {
      await new Promise((done) => setTimeout(done, 300))
      const context = new AudioContext()
      const target = context.createMediaStreamDestination()
      const tone = new OscillatorNode(context)
      tone.connect(target)
      tone.start()
      window.microphones.push(...target.stream.getTracks())
      return target.stream
    }
  })

/** How often the microphone was opened, and whether it is on. */
const microphoneOf = ({ page }: Phone) =>
  page.evaluate(() => {
    const { microphones } = globalThis.window as unknown as MicrophoneWindow
    return [microphones.length, microphones.some(({ readyState }) => readyState === 'live')]
  })

const recordings = ({ page }: Phone) => page.getByRole('button', { name: /^播放语音/ })

/** It waits until nothing that comes or leaves lies above. */
const pointAtTalk = (phone: Phone) => phone.button('按住说话').hover({ position: { x: 60, y: 15 } })

/** Until the phone has recorded so many seconds. */
async function speak(phone: Phone, seconds: number): Promise<void> {
  await pointAtTalk(phone)
  await phone.page.mouse.down()
  await phone.sees(new RegExp(`00:00:0[${seconds}-9]`))
}

test('a quick tap leaves the microphone off, and so does another page', async () => {
  await pointAtTalk(anna)
  const { mouse } = anna.page
  await Promise.all([mouse.down(), mouse.up()])
  await anna.sees('录音时间太短')
  // Once when the app asked for it, and once for the tap.
  expect(await microphoneOf(anna)).toEqual([2, false])
  await speak(anna, 1)
  await anna.openLocation('/mine/about')
  await soon(async () => expect(await microphoneOf(anna)).toEqual([3, false]))
  await anna.page.mouse.up()
  await anna.tellApp({ type: 'systemBack' })
})

test('what is released on the circle is gone', async () => {
  const before = await recordings(anna).count()
  await speak(anna, 1)
  const circle = await anna.page.getByTestId('cancel-recording').boundingBox()
  await anna.page.mouse.move((circle?.x ?? 0) + 20, (circle?.y ?? 0) + 20)
  await anna.sees('松手取消发送')
  await anna.page.mouse.up()
  await soon(async () => expect(await microphoneOf(anna)).toEqual([4, false]))
  await speak(anna, 3)
  await anna.page.mouse.up()
  await soon(async () => expect(await recordings(anna).count()).toBe(before + 1))
})

test('the partner hears it, and one message at a time', async () => {
  const before = await recordings(ben).count()
  await speak(anna, 3)
  await anna.page.mouse.up()
  await soon(async () => expect(await recordings(ben).count()).toBe(before + 1))
  const heard = ben.page.getByRole('button', { name: /^停止播放/ })
  await recordings(ben)
    .nth(before - 1)
    .click()
  await heard.waitFor()
  await recordings(ben).last().click()
  expect(await heard.count()).toBe(1)
  await heard.waitFor({ state: 'hidden' })
})

test('what was said without a connection is not lost', async () => {
  const before = await recordings(anna).count()
  await anna.setHost('offline', true)
  await speak(anna, 1)
  await anna.page.mouse.up()
  await anna.sees('请检查网络连接~')
  // Below the question nothing can be reached.
  expect(await anna.page.getByLabel(/^播放语音/).count()).toBe(before)
  await anna.setHost('offline', false)
  await anna.answer('再发一次')
  await soon(async () => expect(await recordings(anna).count()).toBe(before + 1))
})

test('a minute ends by itself', async () => {
  await anna.page.clock.install()
  await speak(anna, 1)
  await anna.page.clock.fastForward(60_000)
  await anna.sees('录音时间过长，已为您自动发送')
  expect(await microphoneOf(anna)).toMatchObject([expect.any(Number), false])
  await anna.page.mouse.up()
})
