import { run, tool } from './install.mjs'

run(tool('vite'), ['build', '--logLevel', 'warn'])
run(tool('vite'), ['build', '--config', 'server/vite.config.ts', '--logLevel', 'warn'])
