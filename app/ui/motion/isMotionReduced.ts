/** For what a script moves; style sheets ask by themselves. */
export const isMotionReduced = () => matchMedia('(prefers-reduced-motion: reduce)').matches
