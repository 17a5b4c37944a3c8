import { installBrowser, installPackages, run, tool } from './install.mjs'

const browser = installBrowser()
installPackages()
run(tool('biome'), ['check', '.'])
run(tool('tsc'), ['--noEmit'])
run(tool('vitest'), ['run'])
await import('./build.mjs')
await browser
run(tool('vitest'), ['run', '--config', 'journeys/vitest.config.ts'])
