/** A CSS easing from a curve that no cubic can draw. */
function easingOf(curve: (progress: number) => number, steps = 40): string {
  const points = Array.from({ length: steps + 1 }, (_, step) => curve(step / steps).toFixed(3))
  return `linear(${points.join(', ')})`
}

const period = 0.4

/** Shoots over its end and swings in. */
export const elasticOut = easingOf((t) =>
  t === 0 || t === 1 ? t : 2 ** (-10 * t) * Math.sin(((t - period / 4) * 2 * Math.PI) / period) + 1,
)
