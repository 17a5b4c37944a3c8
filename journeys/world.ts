import { type ChildProcess, execFileSync, spawn } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { type Browser, chromium } from 'playwright-core'
import { type Database, openDatabase } from '../server/core/database'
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
  private data: Database | null = null
  private readonly phones: Phone[] = []
  /** What the server says when it didn't know how to answer, or to do what was due. */
  private readonly faults: string[] = []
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
    // Most people here look for a partner of flesh and blood.
    world.changeSettings(({ onlineParameters }) => {
      onlineParameters.auto_bind_tumo_quiely = false
    })
    return world
  }

  async startServer(): Promise<void> {
    const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], this.surroundings)
    this.server = server
    await new Promise<void>((ready, failed) => {
      server.stdout.on('data', (data) => {
        const text = String(data)
        if (text.includes('runs.')) ready()
        if (text.includes(' failed: ')) this.faults.push(text)
      })
      server.stderr.on('data', (text) => console.error(String(text)))
      server.on('exit', (code) => failed(new Error(`the server ended with ${code}`)))
    })
  }

  /** As whoever runs the server does in its file. */
  changeSettings(change: (settings: { onlineParameters: Record<string, unknown> }) => void): void {
    const file = join(this.folder, 'settings.json')
    const settings = JSON.parse(readFileSync(file, 'utf8'))
    change(settings)
    writeFileSync(file, JSON.stringify(settings))
  }

  /** A command of the server, on the data that it is using. Gives what it says. */
  runCommand(script: string, ...args: string[]): string {
    const command = ['--import', 'tsx', `server/commands/${script}.ts`, ...args]
    return execFileSync(process.execPath, command, { ...this.surroundings, encoding: 'utf8' })
  }

  private get surroundings() {
    const ports = { POCKET_PORT: String(this.port), POCKET_SITE_PORT: String(this.sitePort) }
    return {
      cwd: root,
      env: { ...process.env, ...ports, POCKET_DATA: this.folder, POCKET_DEBUG: '1', TZ: timezoneId },
    }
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

  /** Anna and Ben, each on a phone. */
  async twoPeople(): Promise<{ anna: Phone; ben: Phone }> {
    const [anna, ben] = await Promise.all([this.phone('anna'), this.phone('ben')])
    await Promise.all([anna.signUp('13800000001', '安娜'), ben.signUp('13800000002', '小本')])
    return { anna, ben }
  }

  /** The two have signed up and matched right now. */
  async newPair(): Promise<{ anna: Phone; ben: Phone }> {
    const { anna, ben } = await this.twoPeople()
    const bensCode = await ben.openMatching()
    await anna.openMatching()
    await anna.typePartnerCode(bensCode)
    await anna.tap('确认匹配')
    for (const phone of [anna, ben]) await phone.cardGuide.click()
    return { anna, ben }
  }

  /** The two share an empty book. Quicker than `newPair`, but what shows to new people only doesn't show to them. */
  async pair(): Promise<{ anna: Phone; ben: Phone }> {
    return this.knownPeople('empty-book')
  }

  /** The two of the sample data, with their plans and two years of bills. */
  async samplePair(): Promise<{ anna: Phone; ben: Phone }> {
    return this.knownPeople()
  }

  private async knownPeople(...sample: string[]): Promise<{ anna: Phone; ben: Phone }> {
    this.runCommand('sample', ...sample)
    const signIn = async (name: string, number: string) => {
      const phone = await this.phone(name)
      await phone.agreeToPrivacy()
      await phone.enterCode(await phone.askForCode(number))
      await phone.cardGuide.click()
      return phone
    }
    const [anna, ben] = await Promise.all([signIn('anna', '13800000001'), signIn('ben', '13800000002')])
    return { anna, ben }
  }

  /** What the server has stored, beside it. */
  async database(): Promise<Database> {
    this.data ??= await openDatabase(this.folder)
    return this.data
  }

  async end(): Promise<void> {
    await this.browser.close()
    await this.data?.destroy()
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

  /** What went wrong unseen on any phone, or on the server. */
  get problems(): string[] {
    return [...this.faults, ...this.phones.flatMap((phone) => phone.problems)]
  }
}
