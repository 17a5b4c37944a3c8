import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'
import { brotliCompress, gzip } from 'node:zlib'
import react from '@vitejs/plugin-react'
import { defineConfig, type Plugin, type Rolldown } from 'vite'

const ways = { br: promisify(brotliCompress), gz: promisify(gzip) }

const source = (path: string) => fileURLToPath(new URL(`./app/${path}`, import.meta.url))

/** Tells the service worker which files make up this build. */
const listFilesOfBuild: Plugin = {
  name: 'list-files-of-build',
  apply: 'build',
  generateBundle: {
    order: 'post',
    handler(_options, bundle) {
      const worker = bundle['service-worker.js']
      if (worker?.type !== 'chunk') throw new Error('the build has no service worker')
      const version = createHash('sha256').update(worker.code)
      for (const file of Object.values(bundle)) {
        version.update(file.fileName)
        if (file.type === 'asset' && file.fileName.endsWith('.html')) version.update(file.source)
      }
      // Who wants to see a film fetches it, and so it is with the large font of few words.
      const isForAll = (name: string) => /^assets\/.*(?<!\.mp4)$/.test(name) && !name.includes('zcool-kuaile')
      const files = Object.keys(bundle).filter(isForAll)
      // They are fetched in this order.
      const isNext = (name: string) => Number(name.startsWith('assets/next-'))
      files.sort((one, other) => isNext(other) - isNext(one))
      const names = JSON.stringify(files.map((name) => `/${name}`))
      worker.code = `const appVersion="${version.digest('hex').slice(0, 16)}",appFiles=${names};${worker.code}`
    },
  },
}

/** The start asks for them by itself. A phone that has an older app installed opens this one once they are there, too. */
const nameFilesOfHome: Plugin = {
  name: 'name-files-of-home',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(_html, { bundle = {}, filename }) {
      if (filename !== source('index.html')) return
      const home = Object.values(bundle).find(
        (file) => file.type === 'chunk' && file.moduleIds.includes(source('features/home/pages.ts')),
      )
      if (home?.type !== 'chunk') throw new Error('the build has no home page')
      const files = [home.fileName, ...home.imports, ...(home.viteMetadata?.importedCss ?? [])]
      const content = files.map((name) => `/${name}`).join(' ')
      return [{ tag: 'meta', attrs: { name: 'files-of-home', content }, injectTo: 'head' }]
    },
  },
}

/** Once for all phones: it takes too long for each download. Brotli makes scripts a seventh smaller than gzip. */
const packFiles: Plugin = {
  name: 'pack-files',
  apply: 'build',
  async writeBundle({ dir }, bundle) {
    const texts = Object.keys(bundle).filter((name) => /^assets\/.*\.(js|css|svg)$/.test(name))
    await Promise.all(
      texts.map(async (name) => {
        const file = `${dir}/${name}`
        for (const [ending, pack] of Object.entries(ways))
          await writeFile(`${file}.${ending}`, await pack(await readFile(file)))
      }),
    )
  },
}

/** For the page on which developers see what a phone runs. */
const tellCommit: Plugin = {
  name: 'tell-commit',
  apply: 'build',
  generateBundle() {
    const { packages } = JSON.parse(readFileSync(new URL('package-lock.json', import.meta.url), 'utf8'))
    // Optional ones are for other machines.
    const versions = Object.entries<{ version: string; optional?: boolean }>(packages)
      .filter(([path, { optional }]) => path && !optional)
      .map(([path, { version }]) => [path.replace('node_modules/', ''), version])
    const source = {
      gitLog: lastCommit(),
      package_lock: { sdks: { node: process.version }, packages: Object.fromEntries(versions) },
    }
    this.emitFile({ type: 'asset', fileName: 'commit.json', source: JSON.stringify(source) })
  },
}

/** Sources that were downloaded as an archive have none. */
function lastCommit(): string {
  const { stdout } = spawnSync('git', ['log', '-1', '--format=%h %cs%n%s'], { encoding: 'utf8' })
  return stdout?.trim() || 'unknown'
}

type Modules = Pick<Rolldown.PluginContext, 'getModuleInfo'>

function gatherImports(modules: Modules, module: string, found: Set<string>): Set<string> {
  for (const imported of modules.getModuleInfo(module)?.importedIds ?? []) {
    if (!found.has(imported)) gatherImports(modules, imported, found.add(imported))
  }
  return found
}

/**
 * What people wait for comes in a few files: the start, the home page, and once that rests what the next taps open, and
 * the other tabs.
 * The start has two, because the host panel shares one of them.
 */
function fileOfFirstPages() {
  let all: Record<'panel' | 'start' | 'home' | 'next' | 'tabs', Set<string>> | undefined
  return (id: string, modules: Modules) => {
    const withImports = (...paths: string[]) => {
      const found = new Set(paths.map(source))
      for (const module of [...found]) gatherImports(modules, module, found)
      return found
    }
    all ??= {
      panel: withImports('host/panel/main.tsx'),
      start: withImports('main.tsx'),
      home: withImports('features/home/pages.ts'),
      next: withImports(
        ...[
          'features/bill/pages.ts',
          'features/bill/month/pages.ts',
          'features/capture/MultipleBillService.ts',
        ],
      ),
      tabs: withImports(
        ...['features/wish/WishHomeTab.tsx', 'features/wish/WishHomeViewModel.ts'],
        ...['features/mine/MineTab.tsx', 'features/mine/MineViewModel.ts'],
      ),
    }
    // What the build adds of its own goes along.
    if (id.startsWith('\0')) return 'core'
    const first = (['start', 'home', 'next', 'tabs'] as const).find((name) => all?.[name].has(id))
    // The panel's page would start the app along with anything that stands beside it.
    return first && all.panel.has(id) ? 'core' : (first ?? null)
  }
}

export default defineConfig({
  root: 'app',
  plugins: [react(), tellCommit, nameFilesOfHome, listFilesOfBuild, packFiles],
  build: {
    outDir: '../dist/app',
    emptyOutDir: true,
    // Icons and faces come with the code, larger pictures when they are shown.
    assetsInlineLimit: 2048,
    rolldownOptions: {
      // Packing takes its time.
      checks: { bundlerTimings: false },
      input: {
        index: source('index.html'),
        host: source('host.html'),
        'service-worker': source('host/installed/serviceWorker.ts'),
      },
      output: {
        codeSplitting: {
          includeDependenciesRecursively: false,
          groups: [{ name: fileOfFirstPages(), debugName: 'first pages' }],
        },
        entryFileNames: ({ name }) =>
          name === 'service-worker' ? 'service-worker.js' : 'assets/[name]-[hash].js',
      },
    },
  },
})
