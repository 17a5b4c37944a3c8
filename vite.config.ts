import { createHash } from 'node:crypto'
import { fileURLToPath } from 'node:url'
import react from '@vitejs/plugin-react'
import { defineConfig, type Plugin } from 'vite'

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
      // Browsers of today take fonts as woff2.
      const files = Object.keys(bundle).filter((name) => /^assets\/.*(?<!\.woff)$/.test(name))
      const names = JSON.stringify(files.map((name) => `/${name}`))
      worker.code = `const appVersion="${version.digest('hex').slice(0, 16)}",appFiles=${names};${worker.code}`
    },
  },
}

export default defineConfig({
  root: 'app',
  plugins: [react(), listFilesOfBuild],
  build: {
    outDir: '../dist',
    emptyOutDir: true,
    rolldownOptions: {
      input: {
        index: source('index.html'),
        host: source('host.html'),
        'service-worker': source('host/installed/serviceWorker.ts'),
      },
      output: {
        entryFileNames: ({ name }) =>
          name === 'service-worker' ? 'service-worker.js' : 'assets/[name]-[hash].js',
      },
    },
  },
})
