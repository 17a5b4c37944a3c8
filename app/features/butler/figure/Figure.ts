import type { ComponentType } from 'react'
import type { Movement } from './Pose'

/** A drawing, 200 by 360, and what it can do. */
export interface Figure {
  Drawing: ComponentType
  movements: Record<string, Movement>
}
