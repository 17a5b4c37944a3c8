/** Fills the width of its place; it may lie below the middle of it, or above. */
export function DashedLinePainter({ offset = 0, dash = 4, color = '#b4b4b4' }) {
  const y = 0.5 + offset
  return (
    <svg
      width="100%"
      height={1}
      overflow="visible"
      stroke={color}
      strokeWidth={0.5}
      strokeLinecap="round"
      aria-hidden
    >
      <line x1={0} y1={y} x2="100%" y2={y} strokeDasharray={dash} />
    </svg>
  )
}

/** Fills the height of its place. */
export function VerticalDashedLinePainter({ width = 1 }: { width?: number }) {
  return (
    <svg width={width} height="100%" stroke="#e1e1e1" strokeWidth={width} aria-hidden>
      <line x1={width / 2} y1={0} x2={width / 2} y2="100%" strokeDasharray="5 3" />
    </svg>
  )
}

export function VerticalLinePainter({ color }: { color: string }) {
  return <i style={{ display: 'block', width: 2, height: '100%', background: color }} />
}
