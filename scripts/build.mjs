import { installPackages, run, tool } from './install.mjs'

installPackages()
run(tool('vite'), ['build', '--logLevel', 'warn'])
run(tool('vite'), ['build', '--config', 'server/vite.config.ts', '--logLevel', 'warn'])
