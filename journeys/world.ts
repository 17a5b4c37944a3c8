import { type ChildProcess, execFileSync, spawn } from 'node:child_process'
import { mkdirSync, mkdtempSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { sql } from 'kysely'
import { type Browser, chromium } from 'playwright-core'
import { type Database, openDatabase } from '../server/core/database'
import { storageOfKnownPhone } from './knownPhone'
import { Phone } from './Phone'
import { keepWhatIsTold } from './told'

const root = fileURLToPath(new URL('..', import.meta.url))
/** Of the phones and of the server: it is the same day on all of them. */
const timezoneId = process.env.TZ ?? 'Asia/Shanghai'

/** Below those that the machine gives to outgoing connections, one of which may take a port before the server does. */
async function freePort(): Promise<number> {
  const port = 11_000 + Math.floor(Math.random() * 20_000)
  const server = createServer()
  const isFree = await new Promise<boolean>((tell) => {
    server.once('error', () => tell(false))
    server.listen(port, '127.0.0.1', () => tell(true))
  })
  if (!isFree) return freePort()
  await new Promise((closed) => server.close(closed))
  return port
}

/** One for all worlds of a process: each takes two seconds of the processor to start. */
let browser: Promise<Browser> | undefined

async function openBrowser(): Promise<Browser> {
  // The one without windows takes half as much of the processor.
  const executablePath = process.env.CHROMIUM ?? '/usr/bin/chromium-headless-shell'
  // No page here lives long enough to gain what the best machine code costs.
  const scripts = '--js-flags=--no-opt,--no-maglev'
  const opened = await chromium.launch({ executablePath, args: ['--no-sandbox', scripts] })
  opened.once('disconnected', () => {
    browser = undefined
  })
  return opened
}

interface PhoneOptions {
  /** It keeps the app's files, for starts without the server. */
  isInstalled?: boolean
  /** What lies in its storage before the app's first start. */
  storage?: Record<string, string>
}

/** The built app with a server of its own, and phones to use it on. */
export class World {
  private server: ChildProcess | null = null
  private data: Database | null = null
  private readonly phones: Phone[] = []
  /** What the server says when it didn't know how to answer, or to do what was due. */
  private readonly faults: string[] = []
  private readonly said: string[] = []
  readonly folder = mkdtempSync(join(tmpdir(), 'pocket-journey-'))

  private constructor(
    private readonly browser: Browser,
    readonly port: number,
    readonly sitePort: number,
    private readonly isForDevelopers: boolean,
  ) {}

  /** The app as it ships, unless the journey is about what only developers see. */
  static async start({ isForDevelopers = false } = {}): Promise<World> {
    browser ??= openBrowser()
    const world = new World(await browser, await freePort(), await freePort(), isForDevelopers)
    await world.startServer()
    // Most people here look for a partner of flesh and blood.
    world.changeSettings(({ onlineParameters }) => {
      onlineParameters.auto_bind_tumo_quiely = false
    })
    return world
  }

  async startServer(): Promise<void> {
    const server = spawn(process.execPath, ['dist/server/main.js'], this.surroundings)
    this.server = server
    await new Promise<void>((ready, failed) => {
      server.stdout.on('data', (data) => {
        const text = String(data)
        this.said.push(`${new Date().toISOString()} ${text}`)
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
    const command = [`dist/server/commands/${script}.js`, ...args]
    return execFileSync(process.execPath, command, { ...this.surroundings, encoding: 'utf8' })
  }

  private get surroundings() {
    const ports = { POCKET_PORT: String(this.port), POCKET_SITE_PORT: String(this.sitePort) }
    return {
      cwd: root,
      env: {
        ...process.env,
        ...ports,
        POCKET_DATA: this.folder,
        POCKET_DEBUG: this.isForDevelopers ? '1' : '',
        TZ: timezoneId,
      },
    }
  }

  /** As a power cut would. Phones that keep the app's files have them by then. */
  async killServer(): Promise<void> {
    await Promise.all(this.phones.map((phone) => phone.isInstalled && phone.hasAppFiles()))
    await this.endServer()
  }

  private async endServer(): Promise<void> {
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

  /** Taps the button at the lower edge once more before the server has answered, when the app no longer holds it locked. */
  async tapImpatiently(phone: Phone, name: string): Promise<void> {
    this.holdServer(true)
    await phone.tap(name)
    await phone.page.waitForTimeout(6000)
    await phone.page.mouse.click(187, 772)
    this.holdServer(false)
  }

  /**
   * A phone of its own, with its own storage. The app's files stay on the server unless the journey is about starts
   * without it: each phone would fetch all of them.
   */
  async phone(name: string, { isInstalled = false, storage = {} }: PhoneOptions = {}): Promise<Phone> {
    const address = `http://${name}.localhost:${this.port}`
    const stored = { 'host.panel/installed': String(isInstalled), ...storage }
    const localStorage = Object.entries(stored).map(([name, value]) => ({ name, value }))
    const context = await this.browser.newContext({
      storageState: { cookies: [], origins: [{ origin: address, localStorage }] },
      viewport: { width: 375, height: 812 },
      locale: 'zh-CN',
      timezoneId,
      permissions: ['clipboard-read', 'clipboard-write'],
      reducedMotion: 'reduce',
    })
    await context.addInitScript(keepWhatIsTold)
    const page = await context.newPage()
    const phone = new Phone(page, address, isInstalled)
    this.phones.push(phone)
    await phone.open()
    return phone
  }

  /** Anna and Ben, each on a phone. */
  async twoPeople(options?: PhoneOptions): Promise<{ anna: Phone; ben: Phone }> {
    const [anna, ben] = await Promise.all([this.phone('anna', options), this.phone('ben', options)])
    await Promise.all([anna.signUp('13800000001', '安娜'), ben.signUp('13800000002', '小本')])
    return { anna, ben }
  }

  /** The two have signed up and matched right now. */
  async newPair(options?: PhoneOptions): Promise<{ anna: Phone; ben: Phone }> {
    const { anna, ben } = await this.twoPeople(options)
    const bensCode = await ben.openMatching()
    await anna.openMatching()
    await anna.typePartnerCode(bensCode)
    await anna.tap('确认匹配')
    for (const phone of [anna, ben]) await phone.cardGuide.click()
    return { anna, ben }
  }

  /** The two share an empty book. Quicker than `newPair`, but what shows to new people only doesn't show to them. */
  async pair(options?: PhoneOptions): Promise<{ anna: Phone; ben: Phone }> {
    this.runCommand('sample', 'empty-book')
    return this.knownPair(options)
  }

  /** The two of the sample data, with their plans and two years of bills. */
  async samplePair(options?: PhoneOptions): Promise<{ anna: Phone; ben: Phone }> {
    this.runCommand('sample')
    return this.knownPair(options)
  }

  private async knownPair(options?: PhoneOptions): Promise<{ anna: Phone; ben: Phone }> {
    const [anna, ben] = await Promise.all([
      this.knownPhone('anna', '13800000001', options),
      this.knownPhone('ben', '13800000002', options),
    ])
    return { anna, ben }
  }

  /** The phone of somebody who has signed in on it before, and has seen what the home page points at. */
  async knownPhone(name: string, number: string, options?: PhoneOptions): Promise<Phone> {
    const storage = { ...(await storageOfKnownPhone(this.port, number)), ...options?.storage }
    const phone = await this.phone(name, { ...options, storage })
    await phone.canTouchHome()
    return phone
  }

  /** What the server has stored, beside it. */
  async database(): Promise<Database> {
    this.data ??= await openDatabase(this.folder)
    return this.data
  }

  /** Of the book, while the server runs. The returned function brings the copy back. */
  async backUp(): Promise<() => Promise<void>> {
    const book = join(this.folder, 'book.db')
    const copy = `${book}.copy`
    await sql`vacuum into ${copy}`.execute(await this.database())
    return async () => {
      await this.killServer()
      await this.data?.destroy()
      this.data = null
      for (const newest of ['-wal', '-shm']) rmSync(book + newest, { force: true })
      renameSync(copy, book)
      await this.startServer()
    }
  }

  async end(): Promise<void> {
    await Promise.all(this.phones.map(({ page }) => page.context().close()))
    await this.data?.destroy()
    await this.endServer()
    rmSync(this.folder, { recursive: true })
  }

  /** What each phone shows now, and what it and the server have noted. Gives the folder. */
  async photograph(journey: string): Promise<string> {
    const folder = `journeys/failures/${journey}`
    const keep = (name: string, lines: string[]) =>
      writeFileSync(`${root}/${folder}/${name}.txt`, lines.slice(-300).join('\n'))
    mkdirSync(`${root}/${folder}`, { recursive: true })
    for (const { page, address, events } of this.phones) {
      const [name = ''] = new URL(address).hostname.split('.')
      await page.screenshot({ path: `${root}/${folder}/${name}.png` }).catch(() => {})
      keep(name, events)
    }
    keep('server', this.said)
    return folder
  }

  /** What went wrong unseen on any phone, or on the server. */
  get problems(): string[] {
    return [...this.faults, ...this.phones.flatMap((phone) => phone.problems)]
  }
}
