import { errors, type Locator, type Page } from 'playwright-core'

const patient = new WeakSet<object>()

/** Long enough for a button that only is on its way, and for the touch itself, on a busy machine too. */
const ofOneLook = 10_000
const looks = 4

/**
 * What has just come takes no touch, nor does what a leaving sheet still covers. A person waits that moment; a
 * browser that is told to click scrolls the page meanwhile, in search of a place that takes it. And it goes on
 * waiting for the button that it saw first, when a page with another of the same name has opened above it.
 */
export function clickPatiently(page: Page): void {
  const locators: Locator = Object.getPrototypeOf(page.locator('body'))
  if (patient.has(locators)) return
  patient.add(locators)
  const touches = { click: locators.click, dblclick: locators.dblclick }
  for (const name of ['click', 'dblclick'] as const) {
    const touch = touches[name]
    locators[name] = async function (this: Locator, options) {
      for (let look = 1; ; look++) {
        await this.waitFor()
        await takesTouch(this.page())
        try {
          return await touch.call(this, { timeout: ofOneLook, ...options })
        } catch (error) {
          if (!(error instanceof errors.TimeoutError)) throw error
          if (!options?.trial && hasTouched(String(error), name)) return
          if (options?.timeout || look === looks) throw error
        }
      }
    }
  }
}

/** Nothing that comes or leaves lies over the phone any more. */
export const takesTouch = (page: Page) =>
  page
    .locator('[class*="_veil_"], [class*="_leaving_"]')
    .filter({ visible: true })
    .first()
    .waitFor({ state: 'hidden' })

/** The browser has been given the touch, and was only too busy to tell in time what became of it. */
const hasTouched = (log: string, name: string) =>
  log.lastIndexOf(`performing ${name} action`) > log.lastIndexOf(`retrying ${name} action`)
