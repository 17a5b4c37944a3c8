interface Told {
  toldInPassing: string[]
}

/**
 * What the app tells in passing, such as a toast, may have gone again when a busy machine looks: each page keeps it until
 * its next touch or key.
 */
export function keepWhatIsTold(): void {
  const page = globalThis as unknown as Told
  const forget = () => {
    page.toldInPassing = []
  }
  forget()
  for (const type of ['pointerdown', 'keydown']) addEventListener(type, forget, true)
  let shown: string[] = []
  new MutationObserver(() => {
    const signs = [...document.querySelectorAll('[role=status]')].map(
      ({ textContent, ariaLabel }) => textContent || (ariaLabel ?? ''),
    )
    page.toldInPassing.push(...signs.filter((text) => !shown.includes(text)))
    shown = signs
  }).observe(document, { childList: true, characterData: true, subtree: true })
}

export const toldInPassing = () => (globalThis as unknown as Told).toldInPassing
export const isTold = (text: string) => (globalThis as unknown as Told).toldInPassing.includes(text)
