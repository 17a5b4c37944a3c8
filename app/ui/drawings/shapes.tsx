type Point = readonly [x: number, y: number]

interface SizeProps {
  width: number
  height: number
}

const filled = ({ width, height }: SizeProps, color: string, corners: readonly Point[]) => (
  <svg width={width} height={height} aria-hidden>
    <polygon points={corners.map(([x, y]) => `${x * width},${y * height}`).join(' ')} fill={color} />
  </svg>
)

/** In parts of the width and the height. */
const triangles = {
  left: [
    [0, 0.5],
    [1, 0],
    [1, 1],
  ],
  right: [
    [1, 0.5],
    [0, 0],
    [0, 1],
  ],
  up: [
    [0.5, 0],
    [0, 1],
    [1, 1],
  ],
  down: [
    [0.5, 1],
    [0, 0],
    [1, 0],
  ],
} as const

export type TriangleDirection = keyof typeof triangles

interface DirectionTriangleProps extends SizeProps {
  direction: TriangleDirection
  color?: string
}

export function DirectionTrianglePainter({ direction, color = '#f9f9f9', ...size }: DirectionTriangleProps) {
  return filled(size, color, triangles[direction])
}

const corners = {
  topLeft: [
    [0, 0],
    [1, 0],
    [0, 1],
  ],
  bottomRight: [
    [0, 1],
    [1, 1],
    [1, 0],
  ],
  topRight: [
    [0, 0],
    [1, 1],
    [1, 0],
  ],
} as const

interface CornerTriangleProps extends SizeProps {
  corner: keyof typeof corners
  color?: string
}

/** Half of a box, cut from corner to corner: white, the upper right one pale yellow. */
export function CornerTrianglePainter({ corner, color, ...size }: CornerTriangleProps) {
  return filled(size, color ?? (corner === 'topRight' ? '#fdf2c7' : 'white'), corners[corner])
}

/** Below a white bubble, with a soft edge. */
export function BubbleTailPainter({ width, height }: SizeProps) {
  return (
    <svg width={width} height={height} overflow="visible" aria-hidden>
      <path
        d={`M-5 1 ${width / 2} ${height}ZM${width + 5} 1 ${width / 2} ${height} ${width - 5} 1Z`}
        fill="none"
        stroke="#f44336"
        style={{ filter: 'blur(5px)' }}
      />
      <path d={`M0 0 ${width / 2} ${height} ${width} 0Z`} fill="white" />
    </svg>
  )
}

export function CrossPainter({ width, height }: SizeProps) {
  return (
    <svg width={width} height={height} stroke="white" strokeWidth={2} strokeLinecap="round" aria-hidden>
      <path d={`M2 2 ${width - 2} ${height - 2}M${width - 2} 2 2 ${height - 2}`} />
    </svg>
  )
}
