import type { Phone } from './Phone'

/** Nothing on the home page is still on its way: bills, shortcuts, and each picture. */
function isHomeComplete(): boolean {
  const home = document.querySelector('main[aria-label="首页"]')
  const pictures = [...(home?.querySelectorAll('img') ?? [])]
  const hasAll = ['article', 'nav[aria-label="快捷功能"]'].every((part) => home?.querySelector(part))
  return hasAll && pictures.every(({ complete, naturalWidth }) => complete && naturalWidth > 0)
}

/** From the tap on the app's icon to the bills of the month, and to the complete home page. */
export async function measureStart(phone: Phone, runs: number): Promise<{ bills: number[]; all: number[] }> {
  const times = { bills: [] as number[], all: [] as number[] }
  for (let run = 0; run < runs; run += 1) {
    const start = performance.now()
    await phone.open()
    await phone.bill('-¥1.11').first().waitFor()
    times.bills.push(performance.now() - start)
    await phone.page.waitForFunction(isHomeComplete)
    times.all.push(performance.now() - start)
  }
  return times
}

const cardMove = 400

/** How many of the 24 frames in which a month card moves were never drawn. */
export async function measureCardMoves(phone: Phone, runs: number): Promise<number[]> {
  await phone.page.emulateMedia({ reducedMotion: 'no-preference' })
  const lost = []
  for (let run = 0; run < runs; run += 1) {
    await phone.page.waitForTimeout(600)
    const drawn = await phone.page.evaluate(async (cardMove) => {
      document.querySelector<HTMLElement>('button[aria-label="下一个口袋"]')?.click()
      const end = performance.now() + cardMove
      let frames = 0
      for (; performance.now() < end; frames += 1) await new Promise(requestAnimationFrame)
      return frames
    }, cardMove)
    lost.push(Math.max(0, Math.floor((cardMove * 60) / 1000) - drawn))
  }
  await phone.page.emulateMedia({ reducedMotion: 'reduce' })
  return lost
}
