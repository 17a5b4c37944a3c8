import type { Locator, Page } from 'playwright-core'

const patient = new WeakSet<object>()

/**
 * What has just come takes no touch, nor does what a leaving sheet still covers. A person waits that moment; a
 * browser that is told to click scrolls the page meanwhile, in search of a place that takes it.
 */
export function clickPatiently(page: Page): void {
  const locators: Locator = Object.getPrototypeOf(page.locator('body'))
  if (patient.has(locators)) return
  patient.add(locators)
  const { click } = locators
  locators.click = async function (this: Locator, options) {
    await this.waitFor()
    const covers = this.page().locator('[class*="_veil_"], [class*="_leaving_"]')
    await covers.filter({ visible: true }).first().waitFor({ state: 'hidden' })
    await click.call(this, options)
  }
}
