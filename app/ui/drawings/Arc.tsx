interface Props {
  x: number
  y: number
  radius: number
  /** Of the stroke, half of it on each side of the radius. */
  width: number
  /** Degrees, clockwise from three o'clock. */
  from: number
  sweep: number
  color: string
}

/** A piece of a ring inside an <svg>. */
export function Arc({ x, y, radius, width, from, sweep, color }: Props) {
  return (
    <circle
      cx={x}
      cy={y}
      r={radius}
      fill="none"
      stroke={color}
      strokeWidth={width}
      pathLength={360}
      strokeDasharray={`${sweep} 360`}
      transform={`rotate(${from} ${x} ${y})`}
    />
  )
}

/** Where a clock's hand of that length points to. */
export function pointAt(x: number, y: number, radius: number, degrees: number): [x: number, y: number] {
  const angle = (degrees * Math.PI) / 180
  return [x + radius * Math.cos(angle), y + radius * Math.sin(angle)]
}
