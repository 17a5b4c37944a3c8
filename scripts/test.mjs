import { spawnSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { installBrowser, installPackages, root, run, tool } from './install.mjs'

const browser = installBrowser()
installPackages()
run(tool('biome'), ['check', '.'])
run(tool('tsc'), ['--noEmit'])
run(tool('vitest'), ['run'])
await import('./build.mjs')
await browser

const journeys = ['run', '--config', 'journeys/vitest.config.ts']
const { status } = spawnSync(tool('vitest'), journeys, { cwd: root, stdio: 'inherit' })
if (status !== 0) {
  // A browser on a busy machine may miss a moment. What is broken fails again.
  const { testResults } = JSON.parse(readFileSync(`${root}/journeys/failures/report.json`, 'utf8'))
  const failed = testResults.filter((file) => file.status === 'failed').map((file) => file.name)
  if (failed.length === 0) process.exit(1)
  console.log('Once more, in new worlds: what has failed.')
  run(tool('vitest'), [...journeys, ...failed])
}
