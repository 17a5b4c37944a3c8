import type { FileChooser, Locator, Page } from 'playwright-core'
import type { PanelCommand } from '../app/host/panelChannel'
import { clickPatiently, takesTouch } from './patientClicks'
import { isTold, toldInPassing } from './told'

export interface BillEntry {
  category: string
  /** The keys as they are pressed: "12.5+3". */
  amount: string
  owner?: '自己' | '对方' | '共同'
  remark?: string
}

const smallPicture =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg=='

/** What somebody answers who wants to save, and to keep the book with a partner. */
export const savingEveryDay = [
  '我要努力攒下一笔钱',
  '每天都攒',
  '我每天要攒30块',
  '希望，我很难长期坚持',
  '知道',
  '通过记账分享彼此的生活',
]

/** At that time, in ms since 1970. */
type Touch = (at?: number) => Promise<unknown>

/** What a person does on one phone, and sees. */
export class Phone {
  readonly problems: string[] = []
  /** What it has sent to the server, and what its pages have noted. */
  readonly events: string[] = []
  /** When each button was tapped last. */
  private readonly taps = new Map<string, number>()

  constructor(
    readonly page: Page,
    readonly address: string,
    readonly isInstalled = false,
  ) {
    // On a busy machine everything takes its time.
    page.setDefaultTimeout(20_000)
    this.noteErrors(page)
    clickPatiently(page)
  }

  private noteErrors(page: Page): void {
    const note = (text: string) => this.events.push(`${new Date().toISOString()} ${text}`)
    page.on('console', (line) => note(line.text()))
    page.on('requestfailed', (call) => note(`${call.method()} ${call.url()} ${call.failure()?.errorText}`))
    page.on('response', (reply) => note(`${reply.request().method()} ${reply.url()} ${reply.status()}`))
    page.on('pageerror', (error) => this.problems.push(String(error)))
  }

  async open(): Promise<void> {
    await this.page.goto(this.address, { timeout: 60_000 })
  }

  /** The app starts without the server from then on. */
  async hasAppFiles(): Promise<void> {
    const areThere = () =>
      this.page.evaluate(() =>
        Promise.race([
          navigator.serviceWorker.ready.then(() => true),
          new Promise((late) => setTimeout(late, 15_000, false)),
        ]),
      )
    // What installs the app may have been cut off when a page was opened anew: the next start goes on with it.
    while (!(await areThere())) await this.open()
  }

  /** As the host panel does. Several come right after each other. */
  async tellApp(...commands: PanelCommand[]): Promise<void> {
    await this.page.evaluate((commands) => {
      const channel = new BroadcastChannel('host.panel')
      for (const command of commands) channel.postMessage({ to: 'app', command })
      channel.close()
    }, commands)
  }

  /** By the back key of the home page, which has to come twice within a moment. */
  async leaveApp(): Promise<void> {
    await this.tellApp({ type: 'systemBack' }, { type: 'systemBack' })
  }

  async openLocation(location: string): Promise<void> {
    await this.tellApp({ type: 'open', location, extra: undefined })
  }

  /** Chooses something as the host panel does from its own window. */
  async setHost(setting: string, value: unknown): Promise<void> {
    await this.page.evaluate(
      ([key, value]) => {
        localStorage.setItem(key, value)
        window.dispatchEvent(new StorageEvent('storage', { key }))
      },
      [`host.panel/${setting}`, JSON.stringify(value)] as const,
    )
  }

  /** What the person wants to be told, as the settings pages send it. */
  async chooseNotices(settings: object): Promise<void> {
    await this.page.evaluate(async (settings) => {
      const token = JSON.parse(localStorage.getItem('mxlogin.store/mxMidLoginToken') ?? '""')
      const headers = { Authorization: `Bearer ${token}` }
      await fetch('/api/settings/notify', { method: 'PUT', headers, body: JSON.stringify(settings) })
    }, settings)
  }

  /** What the phone shows while the app is away. */
  banner(text: string | RegExp): Locator {
    const banners = this.page.getByRole('status', { name: '手机通知' })
    return banners.getByRole('button').filter({ hasText: text })
  }

  /** Turns a switch in the host panel. */
  async switchHost(label: string, isOn: boolean): Promise<void> {
    const panel = await this.page.context().newPage()
    this.noteErrors(panel)
    await panel.goto(`${this.address}/host.html`)
    const setting = panel.getByLabel(label, { exact: true })
    await setting.evaluate((element) => element.closest('details')?.setAttribute('open', ''))
    await setting.setChecked(isOn)
    await panel.close()
  }

  /**
   * Has the app upload a file of that size, which begins as a small picture. Gives the address, or what the app
   * says instead.
   */
  async upload(name: string, size: number, during = async () => {}): Promise<string> {
    const key = 'host.panel/lastUpload'
    await this.page.evaluate(
      ({ key, picture, name, size }) => {
        localStorage.removeItem(key)
        const bytes = new Uint8Array(size)
        bytes.set(Uint8Array.from(atob(picture), (character) => character.charCodeAt(0)))
        const command = { type: 'upload', file: new File([bytes], name), kind: 'image', subDirectory: '' }
        const channel = new BroadcastChannel('host.panel')
        channel.postMessage({ to: 'app', command })
        channel.close()
      },
      { key, picture: smallPicture, name, size },
    )
    await during()
    const result = await this.page.waitForFunction((key) => localStorage.getItem(key), key, { polling: 20 })
    return JSON.parse((await result.jsonValue()) ?? '')
  }

  /** What the server has answered is there without it, too, a moment after it shows. */
  async keeps(text: string): Promise<void> {
    const isKept = async (text: string) => {
      for (const name of await caches.keys()) {
        if (!name.startsWith('server-replies')) continue
        const replies = await caches.open(name)
        for (const request of await replies.keys()) {
          // The categories have the last remarks, and may come before the bills.
          const content = request.url.includes('/api/configs/')
            ? null
            : await (await replies.match(request))?.blob()
          if (!content) continue
          const isPacked = new Uint8Array(await content.slice(0, 1).arrayBuffer())[0] === 0x1f
          const unpacked = isPacked ? content.stream().pipeThrough(new DecompressionStream('gzip')) : content
          if ((await new Response(unpacked).text()).includes(text)) return true
        }
      }
      return false
    }
    // `waitForFunction` takes any promise for a yes.
    while (!(await this.page.evaluate(isKept, text))) await this.page.waitForTimeout(50)
  }

  /** The server carries these calls out, and its answers get lost on the way. The returned function ends that. */
  async loseAnswers(path: string): Promise<() => Promise<void>> {
    const { port } = new URL(this.address)
    const isMeant = (url: URL) => url.pathname === path || url.pathname.startsWith(`${path}/`)
    await this.page.route(isMeant, async (route) => {
      if (route.request().method() === 'GET') return route.fallback()
      const request = route.request()
      // Only a browser knows the phone's own name, and the server serves no page that comes under another.
      const url = request.url().replace(this.address, `http://127.0.0.1:${port}`)
      await route.fetch({ url, headers: { ...request.headers(), 'sec-fetch-site': 'same-origin' } })
      await route.abort('connectionreset')
    })
    return () => this.page.unroute(isMeant)
  }

  /** A page of the app, also while a dialog lies over it, which hides it from roles. */
  screen(name: string): Locator {
    return this.page.locator(`main[aria-label="${name}"]`).filter({ visible: true })
  }

  button(name: string | RegExp): Locator {
    return this.page.getByRole('button', { name, exact: true })
  }

  /** A value that is entered in a dialog; its name tells it too. */
  field(label: string): Locator {
    return this.page.getByRole('button', { name: new RegExp(`^${label}( |$)`) })
  }

  /** Nobody taps the same button twice within half a second and means it; the app doesn't listen either. */
  async tap(name: string): Promise<void> {
    const wait = (this.taps.get(name) ?? 0) + 550 - Date.now()
    if (wait > 0) await this.page.waitForTimeout(wait)
    await this.button(name).click()
    this.taps.set(name, Date.now())
  }

  async sees(text: string | RegExp): Promise<void> {
    const shown = this.page.getByText(text).filter({ visible: true }).first()
    for (let look = 1; ; look++) {
      try {
        return await shown.waitFor({ timeout: 2000 })
      } catch (error) {
        if ((await this.told(text)) !== undefined) return
        if (look === 10) throw error
      }
    }
  }

  /** For a sign without words, by its name. It may be gone by then. */
  async hears(sign: string): Promise<void> {
    await this.page.waitForFunction(isTold, sign, { polling: 100 })
  }

  /** What the app has said with these words since the last touch, also if that has gone by now. */
  private async told(text: string | RegExp): Promise<string | undefined> {
    const all = await this.page.evaluate(toldInPassing)
    return all.find((one) => (typeof text === 'string' ? one.includes(text) : text.test(one)))
  }

  /** Up to the sign-in. */
  async agreeToPrivacy(): Promise<void> {
    await this.tap('同意')
    await this.tap('开始体验')
  }

  /** Asks for a code and gives it as the phone shows it. Whoever has just had one needn't wait for the next. */
  async askForCode(number: string): Promise<string> {
    await this.page.evaluate(() => localStorage.removeItem('mxlogin.store/kPhoneLoginKey'))
    await this.page.getByLabel('手机号').fill(number)
    const consent = this.page.getByRole('checkbox')
    if (!(await consent.isChecked())) await this.page.getByText('阅读并同意').click()
    await this.tap('获取验证码')
    const answer = /发送成功 \d{6}/
    await this.sees(answer)
    return ((await this.told(answer)) ?? '').slice(-6)
  }

  async enterCode(code: string): Promise<void> {
    await this.page.getByLabel('验证码').fill(code)
    await this.tap('登录/注册')
  }

  async signUp(number: string, nickname: string): Promise<void> {
    await this.agreeToPrivacy()
    await this.enterCode(await this.askForCode(number))
    await this.startBook(nickname)
  }

  /** Somebody new is asked by the mascot. */
  async answerMascot(...answers: string[]): Promise<void> {
    for (const answer of answers) {
      await this.button(answer).click()
      await this.tap('下一步')
    }
  }

  /** From the first sign-in to the home page. The plan and its first bill can wait. */
  async startBook(nickname?: string): Promise<void> {
    await this.tap('好的')
    await this.answerMascot(...savingEveryDay)
    await this.finishGuide(nickname)
  }

  /** Once the mascot has all answers. */
  async finishGuide(nickname?: string): Promise<void> {
    const name = this.page.getByLabel('昵称')
    if (nickname) await name.fill(nickname)
    else await name.waitFor()
    await this.tap('下一步')
    await this.page.getByRole('main', { name: '生成计划' }).waitFor()
    await this.tellApp({ type: 'systemBack' })
    // The home page points at the assistant; the finger goes beside it.
    await this.button('知道了').click({ position: { x: 180, y: 60 } })
    await this.seesHome()
  }

  async seesHome(): Promise<void> {
    await this.button('记一笔').waitFor()
  }

  /** It is drawn behind the start picture already, and takes a touch once that is gone. */
  async canTouchHome(): Promise<void> {
    await this.button('记一笔').click({ trial: true })
  }

  async signOut(): Promise<void> {
    await this.tap('我的')
    await this.tap('账号管理')
    await this.tap('退出登录')
    await this.answer('确认')
  }

  /** A question takes no answer while it is still opening. */
  async answer(name: string): Promise<void> {
    await this.button(name).waitFor()
    await this.page.waitForTimeout(350)
    await this.tap(name)
  }

  /** What `start` opens would pay only after a minute, so that nobody closes it too late. */
  async closeVideoEarly(start: () => Promise<unknown>): Promise<void> {
    await this.setHost('rewardedAdTime', 60)
    await start()
    const video = this.screen('激励视频')
    await video.waitFor()
    await this.tap('关闭广告')
    await video.waitFor({ state: 'detached' })
    await this.setHost('rewardedAdTime', 5)
  }

  /** Puts a dialog away, which takes no tap while it is still opening. */
  async tapBeside(): Promise<void> {
    await this.page.waitForTimeout(350)
    await takesTouch(this.page)
    await this.page.mouse.click(180, 60)
  }

  /** Of a sheet that asks for a day. */
  async turnWheel(name: '年' | '月' | '日', value: number): Promise<void> {
    const wheel = this.page.getByRole('spinbutton', { name })
    await wheel.focus()
    for (;;) {
      const shown = Number(await wheel.getAttribute('aria-valuetext'))
      if (shown === value) return
      await wheel.press(shown > value ? 'ArrowUp' : 'ArrowDown')
    }
  }

  async openMatching(): Promise<string> {
    await this.tap('邀请搭子')
    const code = this.page.getByTestId('match-code')
    await code
      .getByText(/\d/)
      .or(code.filter({ hasText: /\d/ }))
      .first()
      .waitFor()
    return (await code.textContent()) ?? ''
  }

  /** A new pair is led to the month cards. */
  get cardGuide(): Locator {
    return this.page.getByRole('button', { name: /往左滑动/ })
  }

  async typePartnerCode(code: string): Promise<void> {
    await this.page.getByLabel('对方匹配码').fill(code)
    await this.tap('立即匹配')
  }

  async startBill(): Promise<void> {
    await this.tap('记一笔')
    await this.button('保存').waitFor()
    // A page takes no touch in its first moment; a browser that tries on scrolls to the other kind of bills.
    await this.page.waitForTimeout(350)
  }

  async fillBill({ category, amount, owner, remark }: BillEntry): Promise<void> {
    await this.tap(category)
    if (owner) await this.tap(owner)
    for (const key of amount) await this.button(key).click()
    if (remark === undefined) return
    await this.field('备注').click()
    await this.page.getByRole('textbox', { name: '备注' }).fill(remark)
    await this.tap('确定')
  }

  async addBill(entry: BillEntry): Promise<void> {
    await this.startBill()
    await this.fillBill(entry)
    await this.tap('保存')
    await this.seesHome()
  }

  /** The row of a bill on the home page. */
  bill(text: string | RegExp): Locator {
    const bills = this.page.getByRole('main', { name: '首页' }).getByRole('article')
    return bills.getByRole('button').filter({ hasText: text })
  }

  /** In the phone's dialog that `open` leads to. */
  async chooseFiles(
    open: () => Promise<unknown>,
    files: Parameters<FileChooser['setFiles']>[0],
  ): Promise<void> {
    const [chooser] = await Promise.all([this.page.waitForEvent('filechooser'), open()])
    await chooser.setFiles(files)
  }

  get savingsTab(): Locator {
    return this.page.getByRole('navigation').getByRole('button', { name: '攒钱' })
  }

  /** Something waits on the savings tab. */
  get savingsDot(): Locator {
    return this.savingsTab.and(this.page.locator('[aria-description="有待确认的存钱计划"]'))
  }

  async openPlans(): Promise<void> {
    await this.savingsTab.click()
    await this.page.getByRole('tab', { name: '历史计划' }).click()
  }

  /** What floats above the plans. */
  wish(title: string): Locator {
    return this.page.getByRole('region', { name: '心愿池' }).getByRole('button', { name: title, exact: true })
  }

  async openPond(): Promise<void> {
    await this.savingsTab.click()
    // It is open at first, and closes by itself.
    await this.tap('展开心愿池')
    await this.button('收起心愿池').waitFor()
  }

  /** Leaves the page open. */
  async writeWish(name: string, yuan: string): Promise<void> {
    await this.tap('许个心愿')
    await this.page.getByLabel('心愿的名称是？').fill(name)
    await this.field('大概会花费多少金额？').click()
    for (const key of yuan) await this.button(key).click()
    await this.page.getByRole('dialog').getByRole('button', { name: '保存' }).click()
    await this.sees(`¥${yuan}`)
  }

  /** The card of a savings plan, as long as it offers that. */
  plan(name: string, state = ''): Locator {
    const cards = this.page.getByRole('region', { name: '计划和小金库' }).getByRole('button')
    return cards.filter({ hasText: name }).filter({ hasText: state })
  }

  /** From the menu of a page. */
  async choose(action: string): Promise<void> {
    await this.tap('更多')
    await this.answer(action)
  }

  async showBillsOf(owner: '所有' | '自己' | '对方' | '共同'): Promise<void> {
    await this.page.getByRole('tab', { name: owner }).click()
  }

  /** A figure of the month's card, such as "支出". */
  async figure(name: string): Promise<string | null> {
    return this.page.locator(`[data-figure="${name}"]`).textContent()
  }

  /** Keeps the finger on it; what opens below the finger stays when that is lifted. */
  async hold(held: Locator): Promise<void> {
    await this.touch(held, async (press, lift) => {
      await press()
      await this.page.waitForTimeout(1000)
      await lift()
    })
  }

  /**
   * As an impatient finger does: it comes back to the same spot so many ms later, whatever lies there by then. The phone
   * is told these times, also when this machine stands still in between.
   */
  async tapTwice(tapped: Locator, later: number): Promise<void> {
    await this.touch(tapped, async (press, lift) => {
      const first = Date.now()
      await press(first)
      await lift(first + 50)
      await this.page.waitForTimeout(later)
      await press(first + later)
      await lift(first + later + 50)
    })
  }

  private async touch(touched: Locator, move: (press: Touch, lift: Touch) => Promise<void>): Promise<void> {
    // A card at the bottom may lie over it.
    await touched.click({ trial: true })
    const { x, y, width, height } = (await touched.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
    const session = await this.page.context().newCDPSession(this.page)
    await session.send('Emulation.setTouchEmulationEnabled', { enabled: true })
    // A thumb lands a little low.
    const finger = { x: x + width / 2, y: y + height * 0.6 }
    const touch =
      (type: 'touchStart' | 'touchEnd', touchPoints: { x: number; y: number }[]): Touch =>
      (at = Date.now()) =>
        session.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: at / 1000 })
    await move(touch('touchStart', [finger]), touch('touchEnd', []))
    await session.send('Emulation.setTouchEmulationEnabled', { enabled: false })
    await session.detach()
  }

  /** A list draws only the rows in sight. What has just been saved comes above those that stood there before. */
  async scrollTo(row: Locator): Promise<void> {
    const { width, height } = this.page.viewportSize() ?? { width: 0, height: 0 }
    // Above the cards that may lie over the page's lower half.
    await this.page.mouse.move(width / 2, height * 0.45)
    for (let step = 1; step <= 80 && (await row.count()) === 0; step += 1) {
      // From its end back to the beginning.
      await this.page.mouse.wheel(0, step % 20 === 0 ? -20 * height : height / 3)
      await this.page.waitForTimeout(100)
    }
  }

  /** Pulls the bill aside and asks for its deletion. */
  async swipeToDelete(text: string, action = '删除'): Promise<void> {
    const row = this.bill(text)
    await this.scrollTo(row)
    await row.evaluate((element) => element.scrollIntoView({ block: 'center' }))
    // A list that still rolls takes no touch.
    await this.page.waitForTimeout(300)
    const box = await row.boundingBox()
    if (!box) throw new Error(`no bill "${text}"`)
    const y = box.y + box.height / 2
    await this.page.mouse.move(box.x + 200, y)
    await this.page.mouse.down()
    await this.page.mouse.move(box.x + 60, y, { steps: 6 })
    await this.page.mouse.up()
    await this.tap(`${action} ${text}`)
  }
}
