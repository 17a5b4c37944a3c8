import type { Source } from '../core/Observable'

/**
 * The second tap of an impatient finger is meant for what it saw before the first. A browser counts taps that belong
 * together, however late a busy phone comes to them: when a layer of the screen has changed in between, the second one
 * reaches nobody.
 */
export function dropSecondTaps(layers: Source[]): void {
  let changes = 0
  let changesBefore = 0
  for (const layer of layers) {
    layer.subscribe(() => {
      changes += 1
    })
  }
  const check = (event: MouseEvent) => {
    if (event.detail < 2) {
      changesBefore = changes
    } else if (changes !== changesBefore) {
      event.stopPropagation()
      event.preventDefault()
    }
  }
  window.addEventListener('click', check, true)
}
