import { readdirSync } from 'node:fs'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { defineConfig, type Plugin } from 'vite'

const root = fileURLToPath(new URL('..', import.meta.url))

/** What a source finds beside itself stays there. */
const keepPlaces: Plugin = {
  name: 'keep-places',
  transform: (code, id) =>
    code.includes('import.meta.url')
      ? { code: code.replaceAll('import.meta.url', JSON.stringify(pathToFileURL(id).href)), map: null }
      : null,
}

/** The server and its commands in a few files: from its sources each start takes seconds. */
export default defineConfig({
  root,
  plugins: [keepPlaces],
  ssr: { noExternal: true, external: ['better-sqlite3', 'vite', 'aedes'] },
  build: {
    ssr: true,
    outDir: 'dist/server',
    emptyOutDir: true,
    sourcemap: true,
    target: 'node20',
    rolldownOptions: {
      input: {
        main: `${root}/server/main.ts`,
        ...Object.fromEntries(
          readdirSync(`${root}/server/commands`).map((file) => [
            `commands/${file.replace('.ts', '')}`,
            `${root}/server/commands/${file}`,
          ]),
        ),
      },
    },
  },
})
