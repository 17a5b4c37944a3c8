import { installBrowser, installPackages, run, tool } from './install.mjs'

installPackages()
installBrowser()
run(tool('biome'), ['check', '.'])
run(tool('tsc'), ['--noEmit'])
run(tool('vitest'), ['run'])
run(tool('vite'), ['build', '--logLevel', 'warn'])
run(tool('vitest'), ['run', '--config', 'journeys/vitest.config.ts'])
