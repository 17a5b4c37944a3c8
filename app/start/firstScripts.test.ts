import { existsSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { expect, test } from 'vitest'

const app = new URL('../', import.meta.url)
/** Of which features a start shows something before anybody taps. */
const isShown = /features\/(home\/|bill\/(list|talk)\/|budget\/|notice\/|debug\/|category\/CategoryIcon\.)/
/** What a start, and the first taps after it, do without. */
const comesLater =
  /^(ui\/(pickers|photos)\/|ui\/dialogs\/Custom|net\/MXMQ|features\/login\/OneTap|host\/browser\/(share|outsideLogin|carrierLogin)\.)/

/** By module, through which others it comes along with the first one. */
function comeAlong(module: URL, way: string[] = [], found = new Map<string, string[]>()) {
  const { href } = module
  if (found.has(href)) return found
  const here = [...way, href.slice(app.href.length)]
  found.set(href, here)
  const code = readFileSync(module, 'utf8')
  for (const [, path] of code.matchAll(/^(?:import|export) (?!type )(?:[^']* from )?'(\.[^']+)'/gm)) {
    const files = ['.ts', '.tsx'].map((end) => new URL(path + end, module))
    const next = files.find((file) => existsSync(fileURLToPath(file)))
    if (next) comeAlong(next, here, found)
  }
  return found
}

test('a start brings no views of features that it does not show: import() them when they are needed', () => {
  const waysFrom = (...modules: string[]) =>
    modules.flatMap((first) => [...comeAlong(new URL(first, app)).values()])
  const ways = waysFrom('main.tsx', 'features/home/pages.ts')
  const nextWays = waysFrom('features/bill/pages.ts', 'features/bill/month/pages.ts')
  const others = ways.filter((way) => {
    const module = way.at(-1) ?? ''
    return /features\/.*\.tsx$/.test(module) && !isShown.test(module)
  })
  const tooEarly = [...ways, ...nextWays].filter((way) => comesLater.test(way.at(-1) ?? ''))
  expect(ways.flat()).toContain('features/home/HomePage.tsx')
  expect([...others, ...tooEarly].map((way) => way.join(' → '))).toEqual([])
})
