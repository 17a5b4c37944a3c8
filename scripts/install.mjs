import { spawn, spawnSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

// Plain JavaScript without a package: this runs before anything is installed.

export const root = fileURLToPath(new URL('..', import.meta.url))

export function run(command, args, options = {}) {
  const { status, error } = spawnSync(command, args, {
    cwd: root,
    stdio: 'inherit',
    shell: false,
    ...options,
  })
  if (error) throw error
  if (status !== 0) process.exit(status ?? 1)
}

const npm = process.platform === 'win32' ? 'npm.cmd' : 'npm'

/** Installs the packages when they are missing or no longer those of the lock file. */
export function installPackages() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19)) {
    console.error(`Node 20.19 or newer is needed; this is ${process.version}.`)
    process.exit(1)
  }
  const lock = readFileSync(`${root}/package-lock.json`, 'utf8')
  const mark = `${root}/node_modules/.installed-lock`
  if (existsSync(mark) && readFileSync(mark, 'utf8') === lock) return
  console.log('Installing packages…')
  run(npm, ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
    // It would fetch code for graphics cards from elsewhere, and npm leaves out what reads screenshots when that fails.
    env: { ...process.env, npm_config_onnxruntime_node_install_cuda: 'skip' },
  })
  writeFileSync(mark, lock)
}

const found = (command, args) => spawnSync(command, args, { encoding: 'utf8' })

/** The journeys need Chromium, and a font that has Chinese characters. Both come while other things go on. */
export async function installBrowser() {
  const hasBrowser = process.env.CHROMIUM || existsSync('/usr/bin/chromium-headless-shell')
  const hasFont = process.platform !== 'linux' || /./.test(found('fc-list', [':lang=zh']).stdout ?? '')
  if (hasBrowser && hasFont) return
  if (found('which', ['apt-get']).status !== 0) {
    console.error('The journeys need Chromium: install it, or name its path in CHROMIUM.')
    process.exit(1)
  }
  console.log('Installing Chromium and a Chinese font…')
  const apt = `${process.getuid?.() === 0 ? '' : 'sudo '}apt-get -qq`
  const installing = spawn(
    'sh',
    ['-c', `${apt} update && ${apt} install -y chromium-headless-shell fonts-noto-cjk`],
    {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    },
  )
  const status = await new Promise((end) => installing.on('exit', end))
  if (status !== 0) process.exit(status ?? 1)
}

/** A program of one of the packages. */
export const tool = (name) => `${root}/node_modules/.bin/${name}`
