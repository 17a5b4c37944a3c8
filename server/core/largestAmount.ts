/** Cents: the sum of ninety thousand such bills is still exact, and a book takes fewer in two years. */
export const largestAmount = 1e11
