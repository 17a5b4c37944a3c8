/** Cents: the sum of ninety thousand such bills is still exact. */
export const largestAmount = 1e11
