import type { Locator, Page } from 'playwright-core'
import type { PanelCommand } from '../app/host/panelChannel'

export interface BillEntry {
  category: string
  /** The keys as they are pressed: "12.5+3". */
  amount: string
  owner?: '自己' | '对方' | '共同'
  remark?: string
}

const smallPicture =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg=='

/** What a person does on one phone, and sees. */
export class Phone {
  readonly problems: string[] = []
  /** When each button was tapped last. */
  private readonly taps = new Map<string, number>()

  constructor(
    readonly page: Page,
    readonly address: string,
  ) {
    page.setDefaultTimeout(10_000)
    page.on('pageerror', (error) => this.problems.push(String(error)))
  }

  async open(): Promise<void> {
    await this.page.goto(this.address)
  }

  /** As the host panel does. */
  async tellApp(command: PanelCommand): Promise<void> {
    await this.page.evaluate((command) => {
      const channel = new BroadcastChannel('host.panel')
      channel.postMessage({ to: 'app', command })
      channel.close()
    }, command)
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

  /** Turns a switch in the host panel. */
  async switchHost(label: string, isOn: boolean): Promise<void> {
    const panel = await this.page.context().newPage()
    await panel.goto(`${this.address}/host.html`)
    const setting = panel.getByLabel(label)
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

  button(name: string): Locator {
    return this.page.getByRole('button', { name, exact: true })
  }

  /** Nobody taps the same button twice within half a second and means it; the app doesn't listen either. */
  async tap(name: string): Promise<void> {
    const wait = (this.taps.get(name) ?? 0) + 550 - Date.now()
    if (wait > 0) await this.page.waitForTimeout(wait)
    await this.button(name).click()
    this.taps.set(name, Date.now())
  }

  async sees(text: string | RegExp): Promise<void> {
    await this.page.getByText(text).filter({ visible: true }).first().waitFor()
  }

  async agreeToPrivacy(): Promise<void> {
    await this.tap('同意')
  }

  /** Asks for a code and gives it as the phone shows it. */
  async askForCode(number: string): Promise<string> {
    await this.page.getByLabel('手机号').fill(number)
    const consent = this.page.getByRole('checkbox')
    if (!(await consent.isChecked())) await this.page.getByText('阅读并同意').click()
    await this.tap('获取验证码')
    const toast = await this.page.getByText(/发送成功 \d{6}/).textContent()
    return toast?.match(/\d{6}/)?.[0] ?? ''
  }

  async enterCode(code: string): Promise<void> {
    await this.page.getByLabel('验证码').fill(code)
    await this.tap('登录/注册')
  }

  async signUp(number: string, nickname: string): Promise<void> {
    await this.agreeToPrivacy()
    await this.enterCode(await this.askForCode(number))
    await this.page.getByLabel('昵称').fill(nickname)
    await this.tap('开启记账之旅')
    await this.seesHome()
  }

  async seesHome(): Promise<void> {
    await this.button('记一笔').waitFor()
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

  async typePartnerCode(code: string): Promise<void> {
    await this.page.getByLabel('对方匹配码').fill(code)
    await this.tap('立即匹配')
  }

  async startBill(): Promise<void> {
    await this.tap('记一笔')
    await this.button('保存').waitFor()
  }

  async fillBill({ category, amount, owner, remark }: BillEntry): Promise<void> {
    await this.tap(category)
    if (owner) await this.tap(owner)
    for (const key of amount) await this.button(key).click()
    if (remark === undefined) return
    await this.tap('备注')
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

  async showBillsOf(owner: '所有' | '自己' | '对方' | '共同'): Promise<void> {
    await this.page.getByRole('tab', { name: owner }).click()
  }

  /** A figure of the month's card, such as "支出". */
  async figure(name: string): Promise<string | null> {
    return this.page.locator(`[data-figure="${name}"]`).textContent()
  }

  /** Keeps the finger on a bill. */
  async hold(text: string): Promise<void> {
    await this.bill(text).click({ delay: 600 })
  }

  /** Pulls the bill aside and asks for its deletion. */
  async swipeToDelete(text: string): Promise<void> {
    const row = this.bill(text)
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
    await this.tap(`删除 ${text}`)
  }
}
