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

/** Fills the height of its place, around whose left edge it lies. */
export function VerticalDashedLinePainter({ width = 1 }: { width?: number }) {
  return (
    <svg width={width} height="100%" overflow="visible" stroke="#e1e1e1" strokeWidth={width} aria-hidden>
      <line y2="100%" strokeDasharray="5 3" />
    </svg>
  )
}

/** So does this one. */
export function VerticalLinePainter({ color }: { color: string }) {
  return <i style={{ display: 'block', width: 2, height: '100%', background: color, translate: -1 }} />
}
