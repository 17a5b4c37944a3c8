import { type ChildProcess, execFileSync, spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { type Browser, chromium } from 'playwright-core'
import { Phone } from './Phone'

const root = fileURLToPath(new URL('..', import.meta.url))
/** Of the phones and of the server: it is the same day on all of them. */
const timezoneId = 'Asia/Shanghai'

async function freePort(): Promise<number> {
  const server = createServer()
  await new Promise<void>((ready) => server.listen(0, '127.0.0.1', ready))
  const address = server.address()
  await new Promise((closed) => server.close(closed))
  return typeof address === 'object' && address ? address.port : 0
}

/** The built app with a server of its own, and phones to use it on. */
export class World {
  private server: ChildProcess | null = null
  private readonly phones: Phone[] = []
  readonly folder = mkdtempSync(join(tmpdir(), 'pocket-journey-'))

  private constructor(
    private readonly browser: Browser,
    readonly port: number,
    readonly sitePort: number,
  ) {}

  static async start(): Promise<World> {
    const executablePath = process.env.CHROMIUM ?? '/usr/bin/chromium'
    const browser = await chromium.launch({ executablePath, args: ['--no-sandbox'] })
    const world = new World(browser, await freePort(), await freePort())
    await world.startServer()
    return world
  }

  async startServer(): Promise<void> {
    const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], this.surroundings)
    this.server = server
    await new Promise<void>((ready, failed) => {
      server.stdout.on('data', (text) => String(text).includes('runs.') && ready())
      server.stderr.on('data', (text) => console.error(String(text)))
      server.on('exit', (code) => failed(new Error(`the server ended with ${code}`)))
    })
  }

  /** A command of the server, on the data that it is using. */
  runCommand(script: string, ...args: string[]): void {
    execFileSync(process.execPath, ['--import', 'tsx', `server/${script}.ts`, ...args], this.surroundings)
  }

  private get surroundings() {
    const ports = { POCKET_PORT: String(this.port), POCKET_SITE_PORT: String(this.sitePort) }
    return { cwd: root, env: { ...process.env, ...ports, POCKET_DATA: this.folder, TZ: timezoneId } }
  }

  /** As a power cut would. */
  async killServer(): Promise<void> {
    const { server } = this
    if (!server) return
    const gone = new Promise((done) => server.once('exit', done))
    server.kill('SIGKILL')
    await gone
    this.server = null
  }

  /** Connections to it neither work nor fail, as in a network that leads nowhere. */
  holdServer(isHeld: boolean): void {
    this.server?.kill(isHeld ? 'SIGSTOP' : 'SIGCONT')
  }

  /** A phone of its own, with its own storage. */
  async phone(name: string): Promise<Phone> {
    const context = await this.browser.newContext({
      viewport: { width: 375, height: 812 },
      locale: 'zh-CN',
      timezoneId,
      permissions: ['clipboard-read', 'clipboard-write'],
      reducedMotion: 'reduce',
    })
    const page = await context.newPage()
    const phone = new Phone(page, `http://${name}.localhost:${this.port}`)
    this.phones.push(phone)
    await phone.open()
    return phone
  }

  /** Anna and Ben, who have just begun to keep a book together. */
  async pair(): Promise<{ anna: Phone; ben: Phone }> {
    const [anna, ben] = [await this.phone('anna'), await this.phone('ben')]
    await anna.signUp('13800000001', '安娜')
    await ben.signUp('13800000002', '小本')
    const bensCode = await ben.openMatching()
    await anna.openMatching()
    await anna.typePartnerCode(bensCode)
    await anna.tap('确认匹配')
    for (const phone of [anna, ben]) await phone.sees('本月还没有账单哦~')
    return { anna, ben }
  }

  async end(): Promise<void> {
    await this.browser.close()
    await this.killServer()
    rmSync(this.folder, { recursive: true })
  }

  /** What each phone showed when a journey failed, in journeys/failures/. */
  async photograph(): Promise<void> {
    for (const { page, address } of this.phones) {
      const [name] = new URL(address).hostname.split('.')
      await page.screenshot({ path: `${root}/journeys/failures/${name}.png` }).catch(() => {})
    }
  }

  /** What went wrong unseen on any phone. */
  get problems(): string[] {
    return this.phones.flatMap((phone) => phone.problems)
  }
}
