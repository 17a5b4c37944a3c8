import type { ReactNode } from 'react'
import { enumeration } from '../../../shared/enumeration'
import { isMotionReduced } from './isMotionReduced'

/** 3 points to each side. */
const swing: Keyframe[] = [
  { transform: 'none' },
  { transform: 'translateX(3px)', offset: 0.05 },
  { transform: 'none', offset: 0.15 },
  { transform: 'translateX(-3px)', offset: 0.3 },
  { transform: 'none', offset: 0.5 },
  { transform: 'translateX(-3px)', offset: 0.7 },
  { transform: 'none', offset: 0.85 },
  { transform: 'translateX(3px)', offset: 0.95 },
  { transform: 'none' },
]

export const ShakeAnimationType = enumeration('ShakeAnimationType', { leftRightShake: { swing } })

/** Shakes the child of its `ShakeWrapper`, and does nothing while that isn't there. */
export class ShakeAnimationController {
  private child: HTMLElement | null = null
  private shake: Animation | undefined

  /** React's `ref` of what is shaken. */
  readonly attach = (child: HTMLElement | null): (() => void) => {
    this.child = child
    return () => {
      this.toggleShake(false, 0)
      this.child = null
    }
  }

  /** From rest, and `count` times once more; with 0 until it is stopped, wherever the swing is then. */
  toggleShake(start: boolean, count: number): void {
    if (start) this.begin(count === 0 ? Number.POSITIVE_INFINITY : count + 1)
    else this.shake?.pause()
  }

  private begin(iterations: number): void {
    this.shake?.cancel()
    const { leftRightShake } = ShakeAnimationType
    if (this.child && !isMotionReduced())
      this.shake = this.child.animate(leftRightShake.swing, { duration: 400, iterations })
  }
}

interface Props {
  children: ReactNode
  controller: ShakeAnimationController
}

/** Shakes its child from side to side when its controller says so. */
export function ShakeWrapper({ children, controller }: Props) {
  return <div ref={controller.attach}>{children}</div>
}
