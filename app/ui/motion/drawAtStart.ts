/**
 * For whoever waits for the end of a transition, as `ref` of what moves: a busy phone that first draws it at its goal
 * would move nothing, and the end would never come.
 */
export const drawAtStart = (element: HTMLElement | null): void => {
  element?.getBoundingClientRect()
}
