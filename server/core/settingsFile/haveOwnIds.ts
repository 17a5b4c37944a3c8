export const haveOwnIds = (all: readonly { id: number }[]): boolean =>
  new Set(all.map(({ id }) => id)).size === all.length
