import type { ReactNode } from 'react'

interface Props<Name extends string> {
  name: Name
  /** Where it turns, and from where it is drawn. */
  x?: number
  y?: number
  /** Shows only in poses that ask for it. */
  isHidden?: boolean
  children: ReactNode
}

/** What moves by itself in a drawing. Its place is an attribute, so that it is there in pictures of the page too. */
export function Part<Name extends string>({ name, x = 0, y = 0, isHidden, children }: Props<Name>) {
  return (
    <g transform={`translate(${x} ${y})`}>
      <g data-part={name} data-hidden={isHidden} opacity={isHidden ? 0 : 1}>
        {children}
      </g>
    </g>
  )
}
