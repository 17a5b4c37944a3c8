/** ms until the n-th of several things that come in one after the other. */
export const staggeredDelay = (n: number, first = 300) => (n - 1) * 500 + first
