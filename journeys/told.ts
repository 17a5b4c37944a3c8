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
  new MutationObserver((changes) => {
    for (const node of changes.flatMap(({ addedNodes }) => [...addedNodes])) {
      if (!(node instanceof Element)) continue
      const sign = node.closest('[role=status]') ?? node.querySelector('[role=status]')
      if (sign) page.toldInPassing.push(sign.textContent ?? '')
    }
  }).observe(document, { childList: true, subtree: true })
}

export const toldInPassing = () => (globalThis as unknown as Told).toldInPassing
