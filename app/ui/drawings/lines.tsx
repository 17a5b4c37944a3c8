/** Fills the width of its place. */
export function DashedLinePainter() {
  return (
    <svg width="100%" height={1} stroke="#b4b4b4" strokeWidth={0.5} strokeLinecap="round" aria-hidden>
      <line x1={0} y1={0.5} x2="100%" y2={0.5} strokeDasharray="4 4" />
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
