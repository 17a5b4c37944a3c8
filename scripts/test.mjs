import { installBrowser, installPackages, run, tool } from './install.mjs'

installPackages()
installBrowser()
run(tool('biome'), ['check', '.'])
run(tool('tsc'), ['--noEmit'])
run(tool('vitest'), ['run'])
await import('./build.mjs')
run(tool('vitest'), ['run', '--config', 'journeys/vitest.config.ts'])
