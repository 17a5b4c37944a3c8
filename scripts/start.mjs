import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { root } from './install.mjs'

const main = 'dist/server/main.js'

const isAnswered = () =>
  fetch(`http://127.0.0.1:${process.env.POCKET_PORT || 5180}`, { signal: AbortSignal.timeout(2000) }).then(
    () => true,
    () => false,
  )
// A build would take the files from the server that runs there. The new one says so, and ends.
if (!existsSync(`${root}/${main}`) || !(await isAnswered())) await import('./build.mjs')

const server = spawn(process.execPath, ['--enable-source-maps', main], {
  cwd: root,
  stdio: 'inherit',
})
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.kill(signal))
// One that was killed, as when memory runs out, has failed: a service starts anew only then.
server.on('exit', (code) => process.exit(code ?? 1))
